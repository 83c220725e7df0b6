// The clan's home and the pages behind it; for a player without a clan, those that could be joined.
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/BadWordFilter.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/controls/TextInput.h"
#include "features/clan/Clan.h"
#include "features/clan/ClanCells.h"
#include "features/clan/ClanRules.h"
#include "features/clan/home/ClanTab.h"
#include "items/cells/Cell_Item.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/StatusCode.h"
#include "net/messages/clans.pb.h"
#include "shell/Ask.h"
#include "ui/Nodes.h"
#include "ui/OpenScreen.h"

std::vector<int> GetGoodsOf(std::string_view uiName) {
  auto& byName = GameData::Get().displayGoodsByUIName;
  auto found = byName.find(uiName);
  return found == byName.end() ? std::vector<int>() : found->second;
}

class Popup_ClanAttendance : public UIPopup {
  FIELDS(UIPopup, objCell)
 public:
  void Initialize(ItemList items) {
    std::erase_if(items, [](const ItemPtr& item) { return !GetData(*item); });
    auto item = items.begin();
    for (Node* cell : Utility::GetRecycleChildren(objCell.Get(), int(items.size()))) {
      const ResourceItem& row = *GetData(**item);
      cell->Find<Image>("Icon")->SetPicture(row.sprite.Get());
      cell->Find<Label>("Title")->SetText(Utility::SFormat("{0} ({1})", row.name, (*item++)->count()));
    }
  }

 private:
  Ref<Node> objCell;
};
REGISTER(Popup_ClanAttendance)

ENUM(ClanForm, IN_CLAN, MEMBERS, STAT, EXCHANGE, SEARCH, RECOMMENDS)

class Popup_Clan : public UIPopup, public IGoodsViewer {
  FIELDS(UIPopup, txtTitle, cellToken, cellClan, inputNotice, btNoticeEdit, btAttendance, btMembers, sliderExp, txtExp,
         sliderWishExp, txtWishExp, txtWishPremiumBonus, panelClan, objPin, tabMembers, tabStat, tabExchange, tabSearch)
  ACTIONS(OnForm, OnRank, OnAttendance, OnAttendanceDesc, OnContent, OnNoticeEdit, OnExp, OnTooltipWishExp, OnShop)
  REDRAWS_ON(MY_CLAN_UPDATED, MY_PLAYER_UPDATED, MY_ACHIEVEMENT_UPDATED)
 public:
  void Created() override {
    UIPopup::Created();
    inputNotice->ended.Set(this, [this](const std::string& notice) { SetChangeNotice(notice); });
  }

  void Started() override {
    UIPopup::Started();
    SetContentActive(false);
    RequestClan();
  }

  void HandleEvent(const GameEvent& event) override {
    if (!isShown) return;
    const bool wasAdmitted = event.type == GameEventType::MY_PLAYER_UPDATED && awaited == 0 &&
                             MyPlayer::Get()->Public().clan_id() > (MyClan() ? MyClan()->id() : 0);
    if (event.type == GameEventType::UPDATE_MY_CLAN || wasAdmitted) RequestClan();
    if (event.type == GameEventType::MY_CLAN_UPDATED) sentNotice.reset();
  }

  void Refresh() override {
    RefreshGoods(goods);
    if (form == IN_CLAN && MyClan()) InitClan(*MyClan());
  }

  // An empty list stands for the usual ones
  void RefreshGoods(std::vector<int> goodsIDs) override {
    goods = goodsIDs.empty() ? GetGoodsOf("Popup_Clan") : std::move(goodsIDs);
    std::erase_if(goods, [](int id) { return !ResourceItem::Get(id); });
    auto next = goods.begin();
    for (Node* cell : Utility::GetRecycleChildren(cellToken.Get(), int(goods.size()))) {
      const int id = *next++;
      cell->Find<Image>("Icon")->SetPicture(GetIcon(*ResourceItem::Get(id)));
      cell->Find<Label>("Label")->SetLiteralText(Utility::ToMoneyNum(Clan::GetClanItemCount(id)));
      cell->Get<AnimatedButton>()->SetOnClick(this, [id] { Popup_ItemTooltip::Show(id); });
    }
  }

  void RefreshGoods() override { RefreshGoods({}); }

  void OnCancel() override { form == IN_CLAN || form == RECOMMENDS ? UIPopup::OnCancel() : SetForm(HomeForm()); }

 private:
  using enum ClanForm;
  static const RecordPtr<network::TClan>& MyClan() { return MyPlayer::Get()->TClan(); }
  static ClanForm HomeForm() { return MyClan() ? IN_CLAN : RECOMMENDS; }

  // --- Loading

  void RequestClan() {
    awaited++;
    auto loaded = [this](auto* clan) { HandleLoaded(clan); };
    auto gotItems = [this, loaded](auto* items) {
      items ? Clan::GetClan({this, loaded}, WithLoading) : HandleLoaded(false);
    };
    Clan::GetClanItems({this, gotItems}, WithLoading);
  }

  void HandleLoaded(bool hasWorked) {
    if (!Alive()) return;
    awaited--;
    if (!hasWorked && !isShown) return Hide();
    if (!hasWorked || awaited > 0) return;
    isShown = true;
    SetContentActive(true);
    if (!MyClan() || form == IN_CLAN || form == RECOMMENDS) SetForm(HomeForm());
  }

  // --- Drawing

  // Of the form; the clan itself is no tab
  std::pair<const char*, ClanTab*> TitleAndTab() {
    switch (form) {
      case IN_CLAN:
        return {"Popup_Clan", nullptr};
      case MEMBERS:
        return {"Popup_Clan_Members", tabMembers.Get()};
      case STAT:
        return {"Popup_Clan_Stat", tabStat.Get()};
      case EXCHANGE:
        return {"Popup_Clan_Shop", tabExchange.Get()};
      case SEARCH:
        return {"Popup_Clan_Search", tabSearch.Get()};
      case RECOMMENDS:
        return {"Popup_Clan_Recommends", tabSearch.Get()};
    }
    return {};
  }

  void SetForm(ClanForm to) {
    form = to;
    const auto [title, shown] = TitleAndTab();
    txtTitle->SetText(L(title));
    panelClan->SetActive(form == IN_CLAN);
    objPin->SetActive(form != EXCHANGE);
    for (ClanTab* tab : {tabMembers.Get(), tabStat.Get(), tabExchange.Get(), tabSearch.Get()})
      tab->node->SetActive(tab == shown);
    goods.clear();
    if (shown) shown->Initialize(*this);
    Redraw();
  }

  void InitClan(const network::TClan& clan) {
    cellClan->Initialize(clan, 2);
    if (!inputNotice->IsFocused()) inputNotice->SetSilently(sentNotice.value_or(clan.notice()));
    btNoticeEdit->node->SetActive(Clan::May(ClanSubMasterPermissionFlag::CHANGE_CLAN_NOTICE));
    btAttendance->SetInteractable(Clan::IsAttendance(false) && !IsAsking(this));
    btMembers->SetBadges(Clan::HasNewRequestPlayers());
    const LevelProgress level = GetClanProgress(clan), wish = GetWishProgress(clan);
    txtExp->SetText(L("Popup_Clan_Level", clan.level()));
    ShowOnBar(*sliderExp, level.share, level.text);
    txtWishExp->SetText(L("Popup_Clan_WishLevel", clan.wish_level()));
    ShowOnBar(*sliderWishExp, wish.share, wish.text);
    txtWishPremiumBonus->SetText(L("Popup_Clan_WishPremiumBonus", GetWishBonusPercent(clan)));
  }

  // --- Buttons

  void OnAttendance() {
    Ask(this, network::ClanAttendance(), [](const network::ClanAttendance::Result& result) {
      Clan::HandleAttended();
      GameManager::Get().ShowPopup<Popup_ClanAttendance>()->Initialize(ToPointers(result.add_items()));
    });
  }

  void OnForm(ClanForm to) { SetForm(to); }
  void OnRank() { ShowClanRankings(); }

  void OnAttendanceDesc() {
    if (MyClan()) Popup_ItemTooltip::Show(L("Popup_Clan_Contribution"), GetAttendanceText(MyClan()->level()));
  }

  void OnContent() {
    const MapRows maps = GetClanContentMaps();
    if (!maps.empty()) OpenScreen(maps.size() == 1 ? std::string(maps[0]->popupName) : "Popup_ClanContent");
  }

  void OnNoticeEdit() {
    inputNotice->SetReadOnly(false);
    inputNotice->Focus();
  }

  void SetChangeNotice(const std::string& notice) {
    if (inputNotice->IsReadOnly()) return;
    inputNotice->SetReadOnly(true);
    Redraw();
    if (BadWordFilter::ContainsBadWord(Utility::Trim(notice))) {
      return AlertStatus(StatusCode::NAME_CONTAINS_BAD_CHARACTER);
    }
    network::ChangeClanNotice request;
    request.set_text(ToNotice(notice));
    sentNotice = request.text();
    // It keeps no button off: the tap that ends the writing may be one on "Attendance".
    Load(this, request, [](auto&) { Clan::GetClan({}, WithLoading); },
         {.failed = [this] { sentNotice.reset(); }, .withLoading = false});
  }

  void OnExp() {
    if (MyClan()) Popup_ItemTooltip::Show(L("Popup_Clan_Level", MyClan()->level()), L("Popup_Clan_Level_Desc"));
  }

  void OnTooltipWishExp() {
    if (MyClan()) ExplainWishLevel(*MyClan());
  }

  void OnShop() {
    Ref<UIPopup> shop = OpenScreen("Popup_Shop:" + std::to_string(GameData::Get().GetInt("ClanShopProductItemId", 0)));
    if (!shop) return;
    node->SetActive(false);
    shop->onHide.Add(this, [this] {
      node->SetActive(true);
      Clan::GetClan();  // a candle may burn now
    });
  }

  Ref<Label> txtTitle, txtExp, txtWishExp, txtWishPremiumBonus;
  Ref<Node> cellToken, panelClan, objPin;
  Ref<Cell_Clan> cellClan;
  Ref<TextInput> inputNotice;
  Ref<AnimatedButton> btNoticeEdit, btAttendance, btMembers;
  Ref<Slider> sliderExp, sliderWishExp;
  Ref<ClanTab> tabMembers, tabStat, tabExchange, tabSearch;

  ClanForm form = IN_CLAN;
  std::vector<int> goods;
  int awaited = 0;                        // answers
  std::optional<std::string> sentNotice;  // shows until the clan has come with it
  bool isShown = false;
};
REGISTER(Popup_Clan)
