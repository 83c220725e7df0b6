// Goals that lead through what the game has, by ranges of levels: a main goal for each range, and smaller ones.
#include "core/NumberTexts.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "engine/base/Log.h"
#include "engine/controls/BringIntoView.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/elements/Bar.h"
#include "features/progression/guides/ContentsGuideRules.h"
#include "items/cells/RewardRow.h"
#include "net/AchIDs.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/ProgressReports.h"
#include "shell/rooms/TargetPopups.h"
#include "ui/Nodes.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITabBar_Old.h"

namespace {

using Goal = ResourceAchievement;

constexpr int CATEGORY_GROWTH = 1, CATEGORY_DUNGEON = 2;

struct LevelRange {
  int from, to;
  std::vector<const Goal*> goals;
};

const MyPlayer& Me() { return *MyPlayer::Get(); }
const auto& AllGoals() { return ResourceManager::Get().GetAchievementsByType(AchievementType::GUIDE2); }
bool IsCompleted(const Goal* goal) { return Me().IsAchievementCompleted(goal->id); }
bool IsRewarded(const Goal* goal) { return Me().IsAchievementGotReward(goal->id); }

// Of the main goals or of the smaller ones, in the order of the table
std::vector<LevelRange> GetRanges(int category, bool isMain) {
  std::vector<LevelRange> ranges;
  for (const Goal* goal : AllGoals()) {
    if (goal->category != CATEGORY_GROWTH && goal->category != CATEGORY_DUNGEON)
      LogWarning("Undefined guide category: {} of goal {}", goal->category, goal->id);
    if (goal->category != category || goal->ContainsTag(Tag::MAIN) != isMain) continue;
    auto range =
        std::ranges::find_if(ranges, [&](auto& one) { return one.from == goal->group && one.to == goal->group2; });
    if (range == ranges.end()) range = ranges.insert(range, {goal->group, goal->group2});
    range->goals.push_back(goal);
  }
  return ranges;
}

}  // namespace

// A goal, main or not.
class Cell_ContentsGoal : public Component {
  FIELDS(Component, txtTitle, sliderProgress, rewards, btGo, btInstantComplete, btComplete, goGotReward)
  ACTIONS(OnGo, OnInstantComplete, OnComplete)
 public:
  void Show(const Goal& shown, bool isOutgrown) {
    const bool isSame = std::exchange(goal, &shown) == &shown;
    const bool isOpen = !IsCompleted(goal) && !IsRewarded(goal);
    txtTitle->SetText(shown.name);
    ShowProgress(isSame);
    std::vector<Reward> gets;
    for (const AddItem& line : shown.addItems) gets.emplace_back(line).countText = Utility::ToMoneyNum(line.count);
    if (btInstantComplete && gets.size() > 2) gets.erase(gets.begin() + 2, gets.end());
    rewards->Show(gets);
    btGo->node->SetActive(isOpen && !shown.targetPopup.empty());
    if (btInstantComplete) btInstantComplete->node->SetActive(isOpen && isOutgrown);
    btComplete->SetInteractable(IsCompleted(goal));
    btComplete->SetBadges(IsCompleted(goal));
    if (goGotReward) goGotReward->SetActive(IsRewarded(goal));
  }

 private:
  void ShowProgress(bool glides) {
    constexpr float leastShare = 0.1f;
    if (!sliderProgress) return;
    const int done = GoalProgress(*Me().GetOrCreateAchievementByDataID(goal->id));
    const float share = std::max(Ratio(float(done), float(goal->completeParam1)), leastShare);
    glides ? sliderProgress->Set(share) : sliderProgress->Jump(share);
    sliderProgress->node->Find<Label>("Label")->SetText(Utility::SFormat("{0}/{1}", done, goal->completeParam1));
  }

  void OnGo() {
    Ref<UIPopup> screen = node->GetInParents<UIPopup>();
    ShowTargetPopup(*goal);
    if (screen) screen->Hide();
  }

  void OnInstantComplete() {
    Confirm(this, L("Popup_ContentsGuide_Confirm_InstantComplete"), [this, bought = goal] {
      Claim(this, *bought, {.view = ClaimView::List, .buys = true});
    })->SetCashBuyInfo(goal->cashPrice);
  }

  void OnComplete() { Claim(this, *goal, {.view = ClaimView::List}); }

  Ref<Label> txtTitle;
  Ref<RewardRow> rewards;
  Ref<AnimatedButton> btGo, btComplete;
  // Of the smaller ones
  Maybe<Bar> sliderProgress;
  Maybe<AnimatedButton> btInstantComplete;
  Maybe<Node> goGotReward;
  const Goal* goal = nullptr;
};
REGISTER(Cell_ContentsGoal)

// A range of levels, which folds.
class Popup_ContentsGuide_Cell : public Component {
  FIELDS(Component, txtRange, goArrow, goNew, goals)
  ACTIONS(OnToggle)
 public:
  void Initialize(const LevelRange& shown, std::optional<bool> toggle) {
    range = shown;
    isUnfolded = toggle.value_or(isUnfolded);
    Refresh();
  }

 private:
  void OnToggle() {
    isUnfolded = !isUnfolded;
    Refresh();
  }

  void Refresh() {
    std::ranges::stable_sort(range.goals, {}, [](const Goal* goal) {
      return IsCompleted(goal) ? std::pair(0, 0) : std::pair(IsRewarded(goal) ? 2 : 1, int(goal->id));
    });
    const char* color = std::ranges::all_of(range.goals, IsRewarded) ? "#FFD247" : "#FFFFFF";
    txtRange->SetText(Utility::SFormat("<color={0}>Lv. {1} ~ {2}</color>", color, range.from, range.to));
    goNew->SetActive(std::ranges::any_of(range.goals, IsCompleted));
    goArrow->SetRotation(isUnfolded ? 0 : 90);
    goals->node->SetActive(isUnfolded);
    if (!isUnfolded) return;
    goals->Initialize(range.goals, [&](const Goal* goal, Node& row) {
      row.Get<Cell_ContentsGoal>()->Show(*goal, Me().Level() > range.to);
      row.Get<Surface>()->SetLook(IsCompleted(goal) ? "on" : "rest");
    });
  }

  Ref<Label> txtRange;
  Ref<Node> goArrow, goNew;
  Ref<GameObjectGenerator> goals;
  LevelRange range{};
  bool isUnfolded = false;
};
REGISTER(Popup_ContentsGuide_Cell)

ENUM(ContentsGuideTab, GROWTH, DUNGEON)

class Popup_ContentsGuide : public UIPopup {
  FIELDS(UIPopup, tab, goGrowthIcon, goDungeonIcon, cellMain, panelMainDone, scrollRectSub, ranges)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  void Refresh() override {
    if (!MyPlayer::Get()) return;
    const bool isGrowth = tab->Value<Tab>() == Tab::GROWTH, unfolds = std::exchange(isNewPage, false);
    goGrowthIcon->SetActive(isGrowth);
    goDungeonIcon->SetActive(!isGrowth);
    tab->GetTab(Tab::GROWTH)->SetBadges(ContentsGuide::HasNewByCategory(Me(), CATEGORY_GROWTH));
    tab->GetTab(Tab::DUNGEON)->SetBadges(ContentsGuide::HasNewByCategory(Me(), CATEGORY_DUNGEON));

    const int category = isGrowth ? CATEGORY_GROWTH : CATEGORY_DUNGEON;
    ShowMainGoal(category);
    Node* mine = nullptr;
    ranges->Initialize(GetRanges(category, false), [&](const LevelRange& range, Node& cell) {
      const bool isMine = Me().Level() >= range.from && Me().Level() <= range.to;
      cell.Get<Popup_ContentsGuide_Cell>()->Initialize(range, unfolds ? std::optional(isMine) : std::nullopt);
      if (isMine) mine = &cell;
    });
    if (unfolds && mine) BringToTop(*mine, *scrollRectSub);
  }

  void HandleEvent(const GameEvent& event) override {
    const bool isOver = !AllGoals().empty() && std::ranges::all_of(AllGoals(), IsRewarded);
    if (event.type == GameEventType::EDGE_SERVER_LOGINED && isOver) ReportProgress(AchIDs::CONTENTS_GUIDE_COMPLETE);
  }

  void Created() override {
    UIPopup::Created();
    tab->onChanged.Add(this, [this] {
      isNewPage = true;
      Redraw();
    });
  }

 private:
  using Tab = ContentsGuideTab;

  // The first one whose reward is not taken, else the last.
  void ShowMainGoal(int category) {
    const Goal* current = nullptr;
    for (const LevelRange& range : GetRanges(category, true)) {
      if (!current || IsRewarded(current)) current = range.goals.back();  // of several in a range the last one counts
    }
    cellMain->node->SetActive(current);
    if (current) cellMain->Show(*current, false);
    panelMainDone->SetActive(!current || IsRewarded(current));
  }

  Ref<UITabBar_Old> tab;
  Ref<Node> goGrowthIcon, goDungeonIcon, panelMainDone;
  Ref<Cell_ContentsGoal> cellMain;
  Ref<ScrollRectEx> scrollRectSub;
  Ref<GameObjectGenerator> ranges;
  bool isNewPage = true;
};
REGISTER(Popup_ContentsGuide)
