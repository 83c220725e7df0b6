// Resting in the plaza, leaving the character to itself, and collecting what it has gathered.
#include "core/EventBehaviour.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/Localizer.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/elements/Bar.h"
#include "features/progression/idle/IdleRules.h"
#include "items/RewardRules.h"
#include "items/cells/Cell_Item.h"
#include "items/cells/RewardRow.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "lobby/FocusHunt.h"
#include "net/Client.h"
#include "net/Pushed.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
#include "net/records/Parameters.h"
#include "platform/PlatformManager.h"
#include "rules/Resting.h"
#include "shell/Ask.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/TextTimer.h"

// A screen about what the highest conquered map gives. It closes when there is none.
class IdleRewardScreen : public UIPopup {
  FIELDS(UIPopup, txtMapName, imgScene, table)
 public:
  void Started() override {
    // Without a rest map the screen cancels itself before UIPopup::Started runs. Subclasses get
    // control back all the same, so they must test resMap before using it in their own Started.
    resMap = GetRestMap(*MyPlayer::Get());
    if (!resMap) return OnCancel();
    txtMapName->SetText(resMap->GetName());
    if (const Picture* scene = resMap->spriteBar.Get()) imgScene->SetPicture(scene);
    UIPopup::Started();
  }

 protected:
  void ShowExpected(const ExpectedRewards& rewards) {
    // The list is captured by value, so rows drawn later do not depend on the caller's temporary.
    table->Initialize(this, int(rewards.size()), [rewards](int row, Node& cell) {
      const ExpectedReward& reward = At(rewards, row);
      cell.Find<Image>("Icon")->SetPicture(reward.item->sprite.Get());
      // An uncertain reward shows a phrase in place of its amount, which may well be 0 after the
      // flooring in the forecast.
      cell.Find<Label>("Title")->SetText(Utility::SFormat(
          "{0} ({1})", reward.item->name,
          reward.isByChance ? L("Popup_OfflineReward_CanGotItems") : Utility::ToUnitString(reward.amount)));
    });
  }

  const ResourceMap* resMap = nullptr;

 private:
  Ref<Label> txtMapName;
  Ref<Image> imgScene;
  Ref<UITableView> table;
};

// --- The plaza

class DailyRewardCell : public Component {
  FIELDS(Component, cellReward, txtTime)
 public:
  // The cell pictures just the first reward line of the goal. A completed goal can be tapped,
  // while one whose reward was taken carries the taken mark. The owner is passed along for the
  // click handler, since the claim belongs to the popup and not to the cell.
  void Refresh(Component* owner, const ResourceAchievement& goal, std::function<void()> claim) {
    const MyPlayer& me = *MyPlayer::Get();
    if (!goal.addItems.empty()) cellReward->InitToReward(goal.addItems[0]);
    cellReward->ShowTaken(me.IsAchievementGotReward(goal.id));
    txtTime->SetText(goal.desc);
    cellReward->bt->SetInteractable(me.IsAchievementCompleted(goal.id));
    cellReward->bt->SetOnClick(owner, claim);
  }

 private:
  Ref<Cell_Item> cellReward;
  Ref<Label> txtTime;
};
REGISTER(DailyRewardCell)

class Popup_AFK : public IdleRewardScreen {
  FIELDS(IdleRewardScreen, dailyRewardCells, sliderDailyRewardProgress, txtDailyAccumulatedTime, txtEfficiency)
  ACTIONS(OnMove, OnClickRewardInfo)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  void Started() override {
    IdleRewardScreen::Started();
    // The forecast is listed once at opening. Achievement updates run Refresh, which redraws the
    // daily cells, the bar and the texts but not this table.
    if (resMap) RefreshPredicateRewards();
  }

  void Refresh() override {
    const MyPlayer& me = *MyPlayer::Get();
    txtEfficiency->SetText(Utility::SFormat("{0:0.00}%", GetAfkEfficiency(me)));
    const auto daily = RunningAchievementsOf(Tag::AFK_DAILY_REWARD);
    // Counted inside the cell callback through a reference, so the bar has to be set after
    // Initialize, which must have visited the goals by then. Goals already claimed count as well:
    // one claimed and one completed out of four fill half the bar.
    int reached = 0;
    dailyRewardCells->Initialize(daily, [&](const ResourceAchievement* goal, DailyRewardCell& cell) {
      cell.Refresh(this, *goal, [this] { GetDailyRewards(); });
      reached += me.IsAchievementCompletedOrGotReward(goal->id);
    });
    sliderDailyRewardProgress->Set(Ratio(float(reached), float(daily.size())));
    const auto counters = RunningAchievementsOf(Tag::AFK_FOR_DISPLAY_ACCUMULATE);
    // The first running counter supplies the minutes; with none running the text shows 0 instead
    // of reading the front of an empty list.
    const int minutes = counters.empty() ? 0 : GoalProgress(*me.GetOrCreateAchievementByDataID(counters.front()->id));
    txtDailyAccumulatedTime->SetText(L("Minutes", minutes));
  }

 private:
  void RefreshPredicateRewards() {
    ShowExpected(ExpectAfkRewards(resMap->afkAddItems, GetAfkEfficiency(*MyPlayer::Get())));
  }

  // A tap on one cell claims each daily reward that is completed at that moment, not just the
  // tapped one. The goals are looked up afresh, so the cells need not be up to date.
  void GetDailyRewards() {
    std::vector<RewardClaim> rewards;
    for (const ResourceAchievement* goal : RunningAchievementsOf(Tag::AFK_DAILY_REWARD)) {
      if (MyPlayer::Get()->IsAchievementCompleted(goal->id)) rewards.push_back({.goalID = goal->id});
    }
    Claim(this, rewards, {.view = ClaimView::None, .atOnce = true});
  }

  void OnMove() { GoToAFKPlaza(); }
  void OnClickRewardInfo() { Popup_ItemTooltip::Show(L("Popup_AFK_RewardInfo_Title"), L("Popup_AFK_RewardInfo_Desc")); }

  Ref<GameObjectGenerator> dailyRewardCells;
  Ref<Bar> sliderDailyRewardProgress;
  Ref<Label> txtDailyAccumulatedTime, txtEfficiency;
};
REGISTER(Popup_AFK)

// On the lobby, in the plaza: what resting has brought.
class AFKRewardPanel : public EventBehaviour {
  FIELDS(EventBehaviour, tableDailyReward, tableAFKReward)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  void HandleEvent(const GameEvent& event) override {
    auto got = Pushed<network::ShowGotItems>(event);
    // Pushes for other kinds of rewards are ignored, and so are those that come while the panel is
    // switched off or no player is signed in.
    if (!node->IsActiveSelf() || !got || !got->afk() || !MyPlayer::Get()) return;
    ItemList items = ToPointers(got->items());
    Utility::UpdateAddItems(items);
    // The gathered items are kept on MyPlayer, not in the panel, so they outlive it. Refresh reads
    // them back from there, which is why the list must be complete before Redraw.
    ItemList& gathered = MyPlayer::Get()->afkRewardItems;
    gathered.insert(gathered.end(), items.begin(), items.end());
    Utility::Shrink(gathered);
    Redraw();
  }

  void Refresh() override {
    const MyPlayer* me = MyPlayer::Get();
    if (!me) return;
    std::vector<Reward> taken;
    for (const ResourceAchievement* goal : RunningAchievementsOf(Tag::AFK_DAILY_REWARD)) {
      if (!me->IsAchievementGotReward(goal->id)) continue;
      for (const AddItem& line : goal->addItems) taken.emplace_back(line).sprite = nullptr;  // the item shows its own
    }
    tableDailyReward->Show(taken);
    // A tap explains the kind of item, not the one that has come.
    std::vector<Reward> gathered;
    for (const ItemPtr& item : me->afkRewardItems)
      gathered.emplace_back(item->data_id(), 0).countText = GetItemCountText(*item, true);
    tableAFKReward->Show(gathered);
  }

  // Refresh takes its content from MyPlayer, which may have changed while the panel was off, so it
  // is drawn anew on being shown.
  void Activated() override {
    EventBehaviour::Activated();
    Redraw();
  }

 private:
  Ref<RewardRow> tableDailyReward, tableAFKReward;
};
REGISTER(AFKRewardPanel)

// --- Going offline

class Popup_OfflineChange : public UIPopup {
  FIELDS(UIPopup, panelChanging, panelChanged, goBack, changingDesc, changedDesc, sliderLeftTime, txtActiveTime,
         objMaxReward)
 public:
  void Started() override {
    UIPopup::Started();
    auto showLine = [](const std::string& line, Node& row) { row.Find<Label>("Line")->SetText(line); };
    changingDesc->Initialize(Localizer::Get().GetList("Popup_OfflineChange_ChangingDesc"), showLine);
    changedDesc->Initialize(Localizer::Get().GetList("Popup_OfflineChange_ChangedDesc"), showLine);
    // Read while still signed in and kept, because LateUpdate needs the limit after the connection
    // has been closed.
    maxRewardMinute = MyPlayer::Get()->Private().conquer_max_minutes();
    // The bar runs evenly from 0 to 1 in 15 seconds, and its end is what takes the player offline.
    // There is no other timer, so changing the tween changes the moment of disconnecting.
    countdown = Animate(this, 0, 1, countdownSeconds, [this](float share) { sliderLeftTime->Jump(share); });
    countdown.SetEase(Ease::Linear).Then([this] { OnOffline(); });
  }

  void LateUpdate() override {
    if (!IsOffline()) return;
    // OnOffline sets offlineAt 180 seconds ahead, so counting starts three minutes after the
    // disconnection: 480 seconds after it, 300 are counted.
    const int seconds = Saturate<int>(Time().utc - *offlineAt);
    txtActiveTime->SetText(L("Popup_OfflineChange_ActiveTime", Utility::TimeHour(seconds)));
    // Widened before multiplying so that a large limit cannot overflow. A limit of 600 minutes is
    // reached at 36,000 counted seconds, and the notice then stays on.
    if (seconds >= int64_t(maxRewardMinute) * 60) objMaxReward->SetActive(true);
  }

  void OnCancel() override {
    // Once the connection is closed there is no lobby session to fall back to, so leaving the
    // popup means signing in again.
    if (IsOffline()) return OnLogin();
    UIPopup::OnCancel();
  }

  void Hide() override {
    // Without this the countdown could still end after the popup was closed and disconnect a
    // player who had changed their mind.
    countdown.Stop();
    UIPopup::Hide();
  }

 private:
  static constexpr float countdownSeconds = 15, secondsUntilCounted = 180;

  bool IsOffline() const { return offlineAt.has_value(); }

  // Setting offlineAt is what turns the popup to its second state: from then on LateUpdate counts
  // the time and OnCancel leads to the login. The switch is one way, as nothing here clears it.
  void OnOffline() {
    EdgeClient::Get().CloseSilently();
    Connections::Get().Await(Awaited::SignIn);
    FadeTo(goBack.Get(), 0.8f, 0.2f);
    offlineAt = Time().utc + secondsUntilCounted;
    panelChanging->SetActive(false);
    panelChanged->SetActive(true);
  }

  static void OnLogin() { SceneLoader::Get().GoToLogin(); }

  Ref<Node> panelChanging, panelChanged, goBack, objMaxReward;
  Ref<GameObjectGenerator> changingDesc, changedDesc;
  Ref<Bar> sliderLeftTime;
  Ref<Label> txtActiveTime;

  Tween countdown;
  std::optional<double> offlineAt;  // by the device's clock
  int maxRewardMinute = 0;
};
REGISTER(Popup_OfflineChange)

// --- Coming back

class Popup_OfflineReward : public IdleRewardScreen {
  FIELDS(IdleRewardScreen, btnGetReward, conquerTimer, txtRewardEmpty)
  ACTIONS(OnClickGetReward, OnClickConquerInfo)
 public:
  void Started() override {
    IdleRewardScreen::Started();
    const double since = Chest()->until_at();
    // A chest without a start time leaves both timers unset. Otherwise they run from the start to
    // the moment the gathering is full: a most of 720 minutes puts the target 43,200 seconds after
    // the start.
    if (!resMap || since <= 0) return;
    conquerTimer->SetStartTimeAt({worldClock, since});
    conquerTimer->SetTargetTimeAt(
        {worldClock, since + WayChest::Of(*MyPlayer::Get(), worldClock.ServerTime()).most * 60.0});
  }

  void Refresh() override {
    const auto [least, usual, most] = WayChest::Of(*MyPlayer::Get(), worldClock.ServerTime());
    // Kept without the cap, because LateUpdate compares it with the uncapped minutes. A capped
    // value would differ for good once the limit is passed and cause a redraw in each frame.
    shownMinutes = GetOfflineMinutes();
    // With a most of 720, 900 minutes away count as 720; a negative span counts as 0.
    const int minutes = std::max(std::min(shownMinutes, most), 0);
    // An id of 0 means that the player has no real chest to open, however long the rest was. The
    // same flag decides the forecast, the empty text and the button, so these three agree.
    const bool isEnough = minutes >= least && Chest()->id() != 0;
    ShowExpected(isEnough ? ExpectOfflineRewards(resMap->conquerAddItems, minutes) : ExpectedRewards());
    txtRewardEmpty->SetText(isEnough ? "" : L("Popup_OfflineReward_EmptyRewards", least));
    btnGetReward->GetInteractor().Update(isEnough).Apply();
  }

  void LateUpdate() override {
    // Compares whole minutes, so the screen is redrawn when a minute has passed and not in each
    // frame. The player is tested first because GetOfflineMinutes reads from it.
    if (resMap && MyPlayer::Get() && GetOfflineMinutes() != shownMinutes) Redraw();
  }

 private:
  // Here until_at holds the start of the rest, not an end, so the lookup is told not to check it.
  static ItemPtr Chest() { return MyPlayer::Get()->GetOrCreateItem(ItemIDs::CONQUER_REWARD, {.checkUntilAt = false}); }

  void OnClickGetReward() {
    // The server's id of the chest is used, not the id of its kind; Refresh enables the button
    // just when that id is not 0.
    UseCashItem(this, Chest()->id(), {}, [this] { OnCancel(); }, {.withLoading = false});
  }

  void OnClickConquerInfo() {
    PlatformManager::LogEvent("Got_Offline_Reward", {{"Minute", GetOfflineMinutes()}});
    Popup_ItemTooltip::Show(L("Popup_OfflineReward_OfflineTimeMax"),
                            Utility::BeautyTimeDDHHMM(MyPlayer::Get()->Private().conquer_max_minutes()));
  }

  Ref<AnimatedButton> btnGetReward;
  Ref<TextTimer> conquerTimer;
  Ref<Label> txtRewardEmpty;

  int shownMinutes = 0;
};
REGISTER(Popup_OfflineReward)
