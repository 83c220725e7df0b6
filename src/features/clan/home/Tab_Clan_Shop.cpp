// What the clan's shopkeeper offers, a page for each thing that pays.
#include "core/Random.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "engine/elements/Image.h"
#include "features/clan/Clan.h"
#include "features/clan/ClanRules.h"
#include "features/clan/home/ClanTab.h"
#include "features/shop/Shop.h"
#include "net/messages/clans.pb.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/TextTimeLeft.h"
#include "units/body/UnitFigure.h"

class Tab_Clan_Shop : public ClanTab {
  FIELDS(ClanTab, tabBar, tableView, keeper, txtTalk, leftTime, spriteCellBackgrounds, keeperID, otherKeeperID)
  ACTIONS(OnTab, OnShopAvatar)
 public:
  void Initialize(IGoodsViewer& viewer) override {
    goodsViewer = &viewer;
    const bool isOtherAvatar = Utility::RandomRange(0.0f, 1.0f) <= 0.01f;
    greetings =
        Localizer::Get().GetList(isOtherAvatar ? "Popup_Clan_Shop_Greetings_OtherAvatar" : "Popup_Clan_Shop_Greetings");
    keeper->Show(ResourceUnit::Get(isOtherAvatar ? otherKeeperID : keeperID));
    OnShopAvatar();
    const auto& clan = MyPlayer::Get()->TClan();
    offersByMaterialID = GetClanOffers(clan ? clan->level() : 1);
    InitTabs();
    CountDownToMidnight();
    Refresh();
  }

  void Refresh() override {
    if (!goodsViewer || !node->IsActive()) return;
    if (tabBar->Selected() >= std::ssize(offersByMaterialID)) return node->SetActive(false);
    auto page = std::next(offersByMaterialID.begin(), tabBar->Selected());
    const ItemRows offers = page->second;
    goodsViewer->RefreshGoods({page->first});
    const Picture* background = At(spriteCellBackgrounds, tabBar->Selected() % std::ssize(spriteCellBackgrounds));
    tableView->Initialize(this, int(offers.size()), [=, this](int index, Node& cell) {
      cell.Find<Image>("Ground")->SetPicture(background);
      RefreshItemCell(&cell, {At(offers, index)}, [this] { Refresh(); });
    });
  }

 private:
  void InitTabs() {
    tabBar->node->SetActive(offersByMaterialID.size() > 1);
    tabBar->AllocateTabs(std::max(int(offersByMaterialID.size()), 1));
    int index = 0;
    for (auto& [materialID, offers] : offersByMaterialID) {
      const ResourceItem* material = ResourceItem::Get(materialID);
      tabBar->GetTab(index++)->label->SetText(material ? material->name : "");
    }
    tabBar->Reset();
  }

  void CountDownToMidnight() {
    leftTime->SetTargetTimeAt(NextMidnight());
    leftTime->SetUpdateAction(this, [this](int left) {
      if (left > 0) return;
      // The clock that is counted by may be ahead of the one whose midnight it is.
      if (NextMidnight() != leftTime->TargetTimeAt()) leftTime->SetTargetTimeAt(NextMidnight());
      Refresh();
    });
  }

  void OnTab() { Refresh(); }

  void OnShopAvatar() {
    std::vector<std::string> others = greetings;
    std::erase(others, txtTalk->Text());
    txtTalk->SetText(Utility::PickOne(others));
  }

  Ref<UITabBar_Old> tabBar;
  Ref<UITableView> tableView;
  Ref<UnitFigure> keeper;
  Ref<Label> txtTalk;
  Ref<TextTimeLeft> leftTime;
  std::vector<const Picture*> spriteCellBackgrounds;  // by tab, in turn
  int keeperID = 0, otherKeeperID = 0;                // units; the second stands in about once in a hundred visits

  IGoodsViewer* goodsViewer = nullptr;
  std::vector<std::string> greetings;
  std::map<int, ItemRows> offersByMaterialID;
};
REGISTER(Tab_Clan_Shop)
