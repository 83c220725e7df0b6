// The shop: its tabs, the rows of a page, and how far the player is as a patron.
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "core/Renew.h"
#include "data/ResourceAchievement.h"
#include "engine/elements/Bar.h"
#include "features/shop/Catalogue.h"
#include "features/shop/Shop.h"
#include "items/cells/Cell_Item.h"
#include "items/cells/GoodsStrip.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Parameters.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Scene_Base.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/TextTimeLeft.h"

class Panel_VIP : public Component {
  FIELDS(Component, txtVIP, txtVIPBonus, sliderVIPProgress, txtVIPProgress, panelVIPReward, imgVIPReward, txtVIPReward,
         btVIPRewardInfo, rectVIP)
 public:
  // It hangs down from its upper edge, and goes up behind it. What lies below it goes along.
  void Show(bool on) {
    constexpr float seconds = 0.33f;
    if (on) {
      node->SetActive(true);
      Refresh();
    }
    if (std::exchange(isShown, on) == on) return;
    StopTweens(node);
    Animate(this, rectVIP->Pivot().y, on ? 1 : 0, seconds,
            [this](float y) {
              rectVIP->SetPivot({rectVIP->Pivot().x, y});
              node->SetHeight(rectVIP->WantedSize().y * y);
            })
        .SetEase(Ease::InOutCirc)
        .Then([this, on] { node->SetActive(on); });
  }

  void Refresh() {
    const ResourceItem* row = ResourceItem::Get(ItemIDs::VIP_POINT);
    if (!row) return;
    const network::TItem& own = *MyPlayer::Get()->GetOrCreateItem(ItemIDs::VIP_POINT);
    const int needed = row->requiredEXP.Get(own.level());
    const int64_t next = int64_t(own.level()) + 1;
    const bool isHighest = own.level() >= row->maxLevel;
    txtVIP->SetText(L("Popup_Shop_VIP_F", own.level()));
    txtVIPBonus->SetText(L("Popup_Shop_VIP_Bonus_F", DailyGiftLevel(own)));
    sliderVIPProgress->Set(isHighest ? 1 : Ratio(float(own.exp()), float(needed)));
    txtVIPProgress->SetText(isHighest ? "MAX"
                                      : Utility::SFormat("{0}/{1}  >>  <color=#FFF84C>{2}</color>", own.exp(), needed,
                                                         L("Popup_Shop_VIP_F", next)));
    auto rewards = std::ranges::find(row->addItemGroups, next, &AddItemGroup::level);
    const AddItem* reward = rewards == row->addItemGroups.end() ? nullptr : rewards->addItems.GetSafe(0);
    const ResourceItem* item = reward ? ResourceItem::Get(reward->id) : nullptr;
    panelVIPReward->SetActive(item);
    if (!item) return;
    const std::string count = Utility::SFormat("x{0}", reward->count);
    imgVIPReward->SetPicture(GetIcon(*item));
    txtVIPReward->SetText(count);
    btVIPRewardInfo->SetOnClick(this, [name = item->name, count] { Popup_ItemTooltip::Show(name, count); });
  }

 private:
  Ref<Label> txtVIP, txtVIPBonus, txtVIPProgress, txtVIPReward;
  Ref<Bar> sliderVIPProgress;
  Ref<Node> panelVIPReward, rectVIP;
  Ref<Image> imgVIPReward;
  Ref<AnimatedButton> btVIPRewardInfo;
  bool isShown = false;
};
REGISTER(Panel_VIP)

class Popup_VIPRewardInfo : public UIPopup {
  FIELDS(UIPopup, table)
 public:
  void Refresh() override {
    const ResourceItem* patron = ResourceItem::Get(ItemIDs::VIP_POINT);
    if (!patron) return Hide();
    table->Initialize(this, patron->resetRewardItemID.Count(), [this, patron](int i, Node& row) {
      const ResourceItem* reward = ResourceItem::Get(patron->resetRewardItemID.Get(i + 1));
      row.Find<Label>("Rank")->SetText(Utility::SFormat("Lv.{0}", i + 1));
      row.Find("NoItem")->SetActive(!reward);
      auto cell = row.Find<AnimatedButton>("Gift");
      cell->node->SetActive(reward);
      if (!reward) return;
      cell->node->Find<Image>("Icon")->SetPicture(GetIcon(*reward));
      cell->node->Find<Label>("Name")->SetText(reward->name);
      cell->SetOnClick(this, [reward] { Explain(*reward); });
    });
  }

 private:
  static void Explain(const ResourceItem& reward) {
    if (reward.addBuffs.empty()) return void(Popup_ItemTooltip::Show(reward.id));
    network::TBuff buff;
    buff.set_data_id(reward.addBuffs[0]);
    Popup_ItemTooltip::Show(buff);
  }

  Ref<UITableView> table;
};
REGISTER(Popup_VIPRewardInfo)

static void ShowArrows(UITabBar_Old& bar, const std::vector<Ref<AnimatedButton>>& arrows) {
  At(arrows, 0)->node->SetActive(bar.Selected() > 0);
  At(arrows, 1)->node->SetActive(bar.Selected() < bar.Count() - 1);
}

class Popup_Shop : public UIPopup, public UIAdvancedTableViewDelegate {
  FIELDS(UIPopup, goods, tabMain, tabSub, panelSubTab, btMainArrows, btSubArrows, tableContents, panelVIP, btVIPLink)
  ACTIONS(OnMainTab, OnSubTab, OnMainMove, OnSubMove, OnVIPLink)
  REDRAWS_ON(PURCHASE_COMPLETED)
 public:
  enum class Search { NONE, RUBY, AVATAR, PREMIUM, ID };

  // With Search::NONE the player stays on the tabs where he is.
  void Initialize(Search search, int param1 = 0) {
    isListed = true;
    Catalogue fresh = Catalogue::OfNow();
    if (fresh.groups.empty()) return;
    if (catalogue.groups.empty()) tableContents->Initialize(this);
    catalogue = std::move(fresh);
    tabMain->AllocateTabs(int(catalogue.groups.size()));
    vipIndex = -1;
    const int subBefore = tabSub->Selected();
    int main = tabMain->Selected(), sub = subBefore;
    for (int i = 0; i < int(catalogue.groups.size()); i++) {
      const Catalogue::Pages& pages = catalogue.groups[size_t(i)];
      for (int j = 0; const ResourceItem* page : pages) {
        if (page->ContainsTag(Tag::CLIENT_VIP_SHOP)) vipIndex = i;
        if (IsWanted(*page, search, param1)) main = i, sub = pages.size() > 1 ? j : subBefore;
        j++;
      }
    }
    tabMain->SelectSilently(main);
    RefreshTab();
    tabSub->SelectSilently(sub);
    RefreshPage();
    tableContents->ScrollsToTop();
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    GameManager::Get().HideAllPopupByType<Popup_Shop>(this);  // the plus beside the rubies leads here too
    const std::string wanted = Utility::GetSafe(tokens, 0);
    const int id = Utility::TryParse<int>(wanted).value_or(0);
    Initialize(id == ItemIDs::RUBY   ? Search::RUBY
               : wanted == "AVATAR"  ? Search::AVATAR
               : wanted == "PREMIUM" ? Search::PREMIUM
                                     : Search::ID,
               id);
  }

  // Experience and most deeds, which come all the time while the player hunts, change nothing here.
  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::MY_PLAYER_ITEM_UPDATED && event.args[0].Number() != ItemIDs::LEVEL_POINT) Redraw();
    const auto* own =
        event.type == GameEventType::MY_ACHIEVEMENT_UPDATED ? event.args[0].As<network::TAchievement>() : nullptr;
    const ResourceAchievement* goal = own ? ResourceAchievement::Get(own->id()) : nullptr;
    if (goal && (goal->ContainsTag(Tag::ACH_USE_REAL_MONEY) || goal->ContainsTag(Tag::ACH_BUY_CASH_ITEM))) Redraw();
  }

  void Started() override {
    UIPopup::Started();
    Run(WatchDay());
  }

  void Hide() override {
    UIPopup::Hide();
    if (!IsOpen()) isListed = false;
  }

  void Refresh() override {
    if (!isListed) return Initialize(Search::NONE);
    if (catalogue.groups.empty()) return;
    RefreshTab();
    RefreshPage();
  }

  int NumberOfRowsInSection(int section) override { return int(rows.size()); }
  int PrefabIndexForRow(int section, int row) override { return int(At(rows, row).kind); }

  float GetHeightForRow(int section, int index) override {
    constexpr struct {
      float titled, subTitled, plain;
    } heights[] = {{630, 565, 480}, {580, 500, 400}, {600, 540, 445}, {500, 450, 400},
                   {500, 450, 400}, {580, 500, 400}, {360, 360, 360}};  // by ShopRowKind
    constexpr float titleHeight = 60, subTitleHeight = 48, highestBeside = 400;
    const ShopRow& row = At(rows, index);
    const auto& height = heights[int(row.kind)];
    if (tableContents->columns > 1)
      return std::min(height.plain, highestBeside) + (HasInLine(index, HasTitle) ? titleHeight : 0) +
             (HasInLine(index, HasSubTitle) ? subTitleHeight : 0);
    return !row.group->title.empty() ? height.titled : !row.group->subTitle.empty() ? height.subTitled : height.plain;
  }

  void RefreshCellForRow(int section, int index, Node& cell) override {
    const ShopRow& row = At(rows, index);
    cell.Find("Title")->SetActive(HasInLine(index, HasTitle));
    cell.Find("Title")->opacity = HasTitle(row);
    cell.Find<Label>("TitleText")->SetText(row.group->title);
    cell.Find("SubTitleText")->SetActive(HasInLine(index, HasSubTitle));
    cell.Find<Label>("SubTitleText")->SetText(row.group->subTitle);
    for (size_t i = 0; Node * slot : cell.Find("Offers")->Children()) {
      const Offer offer = i < row.offers.size() ? ResolveOffer(*row.offers[i++]) : Offer();
      slot->SetActive(offer.resItem);
      RefreshItemCell(slot, offer);
    }
    if (row.kind == ShopRowKind::Random) RefreshRandomControls(cell);
  }

 private:
  static bool HasTitle(const ShopRow& row) {
    return !row.group->title.empty() || row.kind == ShopRowKind::Random;  // its timer is there
  }
  static bool HasSubTitle(const ShopRow& row) { return !row.group->subTitle.empty(); }

  // Rows beside each other leave the same room for headings, so that their offers are in one line.
  bool HasInLine(int index, bool (*has)(const ShopRow&)) const {
    const int columns = tableContents->columns, first = index - index % columns;
    return std::ranges::any_of(rows | std::views::drop(first) | std::views::take(columns), has);
  }

  // Runs until the shop is first hidden. Later a new day shows with what it brings the player, or at the next opening.
  Routine WatchDay() {
    int dayOfWeek = ServerWeekday();
    while (true) {
      co_await Seconds(1);
      if (Utility::Renew(dayOfWeek, ServerWeekday())) Initialize(Search::NONE);
    }
  }

  void RefreshTab() {
    auto hasNews = [](const ResourceItem* page) { return HasNews(*page); };
    for (int i = 0; const Catalogue::Pages& pages : catalogue.groups) {
      tabMain->GetTab(i)->label->SetText(pages[0]->groupName);
      tabMain->GetTab(i++)->SetBadges(std::ranges::any_of(pages, hasNews));
    }
    panelSubTab->SetActive(Pages().size() > 1);
    if (Pages().size() == 1) return;  // the chosen sub tab is that of the next page, too
    tabSub->AllocateTabs(int(Pages().size()));
    for (int i = 0; const ResourceItem* page : Pages()) {
      tabSub->GetTab(i)->label->SetText(page->subGroupName);
      tabSub->GetTab(i++)->SetBadges(hasNews(page));
    }
  }

  void RefreshPage() {
    const ResourceItem& page = ShownPage();
    const bool isVIP = page.ContainsTag(Tag::CLIENT_VIP_SHOP);
    ShowArrows(*tabMain, btMainArrows);
    ShowArrows(*tabSub, btSubArrows);
    goods->RefreshGoods({isVIP ? ItemIDs::VIP_MILEAGE : ItemIDs::COIN, ItemIDs::RUBY});
    btVIPLink->node->SetActive(vipIndex >= 0);
    panelVIP->Show(isVIP);
    rows = catalogue.RowsOf(page);
    tableContents->ReloadData();
  }

  void RefreshRandomControls(Node& row) {
    const network::TItem& stall = *MyPlayer::Get()->GetOrCreateItem(ItemIDs::RANDOM_SHOP, {.checkUntilAt = false});
    const bool isSceneOfToday = DateManager::GetDate(GameManager::Get().scene->startAt) == DateManager::GetTodayDate();
    const bool isAvailable = StallsRenewed(stall) == 0 && isSceneOfToday;
    row.Find<TextTimeLeft>("UntilAt")->SetTargetTimeAt({worldClock, stall.until_at()});
    row.Find("Reset")->SetActive(isAvailable);
    row.Find<AnimatedButton>("Timer")->SetOnClick(this, [isAvailable] {
      if (isAvailable)
        WatchAdvert([] { Buy(nullptr, {.offerID = ItemIDs::RANDOM_SHOP}); },
                    [] { PlatformManager::LogEvent("Reset_Daily"); });
    });
  }

  void OnMainTab() {
    if (catalogue.groups.empty() || blockHide) return;
    RefreshTab();
    tabSub->SetSelected(tabSub->Selected());
  }

  void OnSubTab() {
    if (catalogue.groups.empty() || blockHide) return;
    RefreshPage();
    tableContents->ScrollsToTop();
  }

  void OnMainMove(int by) { tabMain->SetSelected(tabMain->Selected() + by); }
  void OnSubMove(int by) { tabSub->SetSelected(tabSub->Selected() + by); }
  void OnVIPLink() {
    tabMain->SetSelected(vipIndex);
    tableContents->ScrollsToTop();
  }

  static bool IsWanted(const ResourceItem& page, Search search, int offerID) {
    using enum Search;
    return (search == RUBY && page.ContainsTag(Tag::CLIENT_RUBY_SHOP)) ||
           (search == AVATAR && page.ContainsTag(Tag::CLIENT_AVATAR_SHOP)) ||
           (search == PREMIUM && page.ContainsTag(Tag::CLIENT_PREMIUM_SHOP)) || (search == ID && Sells(page, offerID));
  }

  const Catalogue::Pages& Pages() { return At(catalogue.groups, tabMain->Selected()); }
  const ResourceItem& ShownPage() { return *At(Pages(), Pages().size() > 1 ? tabSub->Selected() : 0); }

  Ref<GoodsStrip> goods;
  Ref<UITabBar_Old> tabMain, tabSub;
  Ref<Node> panelSubTab;
  std::vector<Ref<AnimatedButton>> btMainArrows, btSubArrows;  // back, on
  Ref<UITableView> tableContents;
  Ref<Panel_VIP> panelVIP;
  Ref<AnimatedButton> btVIPLink;

  Catalogue catalogue;
  std::vector<ShopRow> rows;
  int vipIndex = -1;
  bool isListed = false;  // since it was opened
};
REGISTER(Popup_Shop)
