// Where the player buys stats and reads what they come to. The link is "Popup_Stats:TAB".
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "engine/elements/RollingNumber.h"
#include "features/progression/stats/Popup_StatsInfo_Cell.h"
#include "features/progression/stats/StatRules.h"
#include "features/progression/stats/StatTable.h"
#include "features/progression/stats/WorldStatView.h"
#include "items/cells/GoodsStrip.h"
#include "platform/PlatformManager.h"
#include "prefs/GameSettings.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/Stats.h"
#include "units/body/UnitFigure.h"

// A link names its tab by number, so changing this order changes where existing links lead.
ENUM(StatsTab, GOLD, LEVEL_POINT, WORLD, SUMMARY)

class Popup_Stats : public UIPopup {
  FIELDS(UIPopup, tab, goods, hero, txtPower, txtLevel, txtLevelPoint, btChangeStat, panelGold, panelOniGem,
         panelLevelPoint, worldStats, infoTab, tableSummary)
  ACTIONS(OnChangeStat)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_UNIT_UPDATED, MY_STATS_UPDATED, ROOM_PLAYER_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const auto index = Utility::TryParse<int>(Utility::GetSafe(tokens, 0));
    if (!index) return;
    const Tab wanted = Tab(*index);
    // A link to a locked tab lands on the gold tab instead.
    tab->SetSelected(tab->GetTab(wanted)->IsLocked() ? Tab::GOLD : wanted);
  }

  void Refresh() override {
    if (!MyPlayer::Get()) return Hide();
    // This comes before the tab is read below, because it can move the player off a world tab that
    // is locked.
    RefreshTabs();
    RefreshHead();
    const Tab shown = tab->Value<Tab>();
    // The world and summary tabs have no table of this kind. They fall to the level point one
    // here, and the loop below keeps it hidden for them.
    StatTable& table = shown != Tab::GOLD ? *panelLevelPoint : isOniGemStat.Get() ? *panelOniGem : *panelGold;
    for (StatTable* one : {panelGold.Get(), panelOniGem.Get(), panelLevelPoint.Get()})
      one->node->SetActive(one == &table && (shown == Tab::GOLD || shown == Tab::LEVEL_POINT));
    switch (shown) {
      case Tab::WORLD:
        worldStats->RefreshWorldStat();
        return goods->RefreshGoods(worldStats->Currencies());
      case Tab::SUMMARY:
        goods->RefreshGoods({ItemIDs::COIN, ItemIDs::ONI_GEM, ItemIDs::LEVEL_POINT});
        // RenewSheet clears the mark as it asks, so the next redraw takes the other branch and
        // fills the table.
        return isSheetOld ? RenewSheet() : RefreshInfo();  // the new one draws the page
      default:
        return goods->RefreshGoods(std::vector{CurrencyOfFamily(table.family)});
    }
  }

  bool ListenEdgeEvents() const override { return false; }
  bool ListenWorldEvents() const override { return false; }

  void HandleEvent(const GameEvent& event) override {
    const bool isInField =
        event.type == GameEventType::EDGE_SERVER_LOGINED;  // only now does it know of what was bought
    // The mark stays until RenewSheet takes it. A level-up alone only sets it, while a login to
    // the field also asks at once if the summary is open.
    isSheetOld |= isInField || event.type == GameEventType::MY_PLAYER_ITEM_LEVEL_UP;
    if (isInField && tab->Value<Tab>() == Tab::SUMMARY) RenewSheet();
  }

  void Hide() override {
    // A purchase may still be waiting for its new sheet, so it is asked for before the screen
    // closes.
    RenewSheet();
    WorldStatView::SaveGrades();
    UIPopup::Hide();
  }

  void Created() override {
    UIPopup::Created();
    if (gameSettings.vibration.Get()) PlatformManager::Vibrate();
    infoTab->onChanged.Add(this, [this] { Redraw(); });
    tab->onChanged.Add(this, [this] { Redraw(); });
    // The content stays hidden until AskForSheet gets its first answer, so no stats are shown
    // before they are known.
    SetContentActive(false);
    txtPower->format = [](double power) { return L("Popup_Stats_Power") + " : " + Utility::ToUnitString(power); };
  }

  void Activated() override {
    UIPopup::Activated();
    // Activation asks for a sheet anyway, so an older mark would only cause a second request.
    isSheetOld = false;
    txtPower->SetAtOnce(txtPower->Number());    // in the language of now
    After(this, 0, [this] { AskForSheet(); });  // a failure closes the screen, which must have opened by then
  }

 private:
  using Tab = StatsTab;
  static inline GamePrefs<bool> isOniGemStat{"Popup_Stat_IsOniGemStat", false, {.autoSave = true, .eachChain = true}};

  // Gets the sheet that the screen needs before it can show anything. Success reveals the content
  // and redraws. Failure closes the popup, and if it is still open after that, the request is
  // repeated after a short wait.
  void AskForSheet() {
    if (!MyPlayer::Get()) return Hide();
    hero->Show(*MyPlayer::Get()->TPlayer());
    MyPlayer::Get()->UpdateStats(this, !hasSheet, [this](bool hasCome) {
      // An answer is dropped when the popup is gone or a sheet has already come. So once there is
      // a sheet, a later failure no longer closes the screen.
      if (!Alive() || hasSheet) return;
      if (hasCome) {
        hasSheet = true;
        SetContentActive(true);
        return Redraw();
      }
      Hide();
      if (IsOpen()) After(this, 1, [this] { AskForSheet(); });  // a guide keeps it open
    });
  }

  void RenewSheet() {
    // The mark is cleared before the request goes out, so redraws during the wait do not send it
    // again.
    if (MyPlayer::Get() && std::exchange(isSheetOld, false)) MyPlayer::Get()->UpdateStats(this);
  }

  void RefreshTabs() {
    tab->GetTab(Tab::GOLD)->label->SetText(isOniGemStat.Get() ? L("Popup_Stats_OniGemUpgrade")
                                                              : L("Popup_Stats_GoldUpgrade"));
    tab->GetTab(Tab::GOLD)->SetBadges(IsGoldStatUpgradable() || IsOniGemStatUpgradable());
    tab->GetTab(Tab::LEVEL_POINT)->SetBadges(IsLevelStatUpgradable());

    const StatList world = GetWorldStats();
    // The tab opens at the lowest level that any world stat asks for: with stats at 120, 150 and
    // 200, that is 120. Without world stats it stays locked.
    const int level = world.empty() ? 0 : std::ranges::min(world, {}, &ResourceItem::availableLevel)->availableLevel;
    if (!world.empty() && MyPlayer::Get()->Level() >= level) return tab->SetTabLock(Tab::WORLD, false);
    // The player is moved off the tab before it is locked. Refresh is already running and reads
    // the selection after this, so it draws the gold tab in the same pass.
    if (tab->Value<Tab>() == Tab::WORLD) tab->SelectSilently(Tab::GOLD);
    tab->SetLocked(this, Tab::WORLD,
                   [level] { GameManager::Get().ShowCenterLabel(L("Popup_Stats_WorldStat_UnlockCondition", level)); });
  }

  void RefreshHead() {
    const MyPlayer& me = *MyPlayer::Get();
    // The highest kind of level that the player has reached is shown: realm before world, world
    // before the plain one.
    auto [kind, level] = me.RealmLevel() > 0   ? std::pair(L("Popup_Stats_RealmLevel"), me.RealmLevel())
                         : me.WorldLevel() > 0 ? std::pair(L("Popup_Stats_WorldLevel"), me.WorldLevel())
                                               : std::pair(L("Popup_Stats_Level"), me.Level());
    txtLevel->SetText(Utility::SFormat("{0} : {1}", kind, level));
    txtPower->SetNumber(double(Stats::Power()));
    txtLevelPoint->SetText(L("Popup_Stats_LevelPoint", me.GetItemCountText(ItemIDs::LEVEL_POINT)));
    txtLevelPoint->node->SetActive(tab->Value<Tab>() == Tab::LEVEL_POINT);
    const bool isOniGem = isOniGemStat.Get();
    // The button shows where a tap leads, so its icon and label belong to the currency that is not
    // in use now.
    const ResourceItem* other = ResourceItem::Get(isOniGem ? ItemIDs::COIN : ItemIDs::ONI_GEM);
    btChangeStat->node->Find<Image>("Icon")->SetPicture(other ? other->sprite.Get() : nullptr);
    btChangeStat->node->Find<Label>("Label")->SetText(isOniGem ? "Popup_Stats_GoldUpgrade"
                                                               : "Popup_Stats_OniGemUpgrade");
  }

  void RefreshInfo() {
    std::vector<const StatGroup*> lines;
    if (const ResourceItem* sheet = ResourceItem::Get(ItemIDs::STAT_INFO)) {
      for (const StatGroup& line : sheet->statGroup) {
        // Tabs count from 0 and subgroups from 1, so the tab at index 2 lists the lines of
        // subgroup 3.
        if (line.visible && line.subGroup == infoTab->Selected() + 1) lines.push_back(&line);
      }
    }
    std::ranges::stable_sort(lines, {}, &StatGroup::order);
    // The list of pointers is copied into the callback, since rows may be drawn after this method
    // has returned.
    tableSummary->Initialize(this, int(lines.size()), [lines](int row, Popup_StatsInfo_Cell& cell) {
      cell.Initialize(*At(lines, row), MyPlayer::Get()->stats);
    });
  }

  // Flips the stored choice between gold and oni gem. The redraw then changes the table, the tab's
  // name, the currencies and this button together.
  void OnChangeStat() {
    isOniGemStat.Set(!isOniGemStat.Get());
    Redraw();
  }

  Ref<UITabBar_Old> tab, infoTab;
  Ref<GoodsStrip> goods;
  Ref<UnitFigure> hero;
  Ref<RollingNumber> txtPower;
  Ref<Label> txtLevel, txtLevelPoint;
  Ref<AnimatedButton> btChangeStat;
  Ref<StatTable> panelGold, panelOniGem, panelLevelPoint;
  Ref<WorldStatView> worldStats;
  Ref<UITableView> tableSummary;

  // Once true it is never reset, so the content stays visible from the first sheet on.
  bool hasSheet = false;    // before that the screen shows nothing
  bool isSheetOld = false;  // older than a purchase
};
REGISTER(Popup_Stats)
