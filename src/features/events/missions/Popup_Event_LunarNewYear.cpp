// The new year's missions, and above them the rewards for doing many.
#include "features/events/parts/Parts.h"
#include "items/cells/Cell_Item.h"
#include "ui/Nodes.h"
#include "ui/lists/UITableView.h"

class Popup_Event_LunarNewYear : public UIPopup {
  FIELDS(UIPopup, cellTotalReward, sliderTotal, objTotalCell, table)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)

 public:
  void Refresh() override {
    GoalRows totals, missions;
    for (auto* goal : LunarNewYear::GetEventAchievements())
      (goal->ContainsTag(Tag::ACH_WEEKLY_REWARD) ? totals : missions).push_back(goal);
    std::ranges::stable_sort(totals, {}, &ResourceAchievement::completeParam1);
    ShowTotals(totals);
    SortClaimableFirst(missions);
    table->Initialize(this, int(missions.size()), [this, missions](int row, GoalRow& cell) {
      cell.Show(*At(missions, row), {.count = "X{0}", .isCapped = true, .claim = claim});
    });
  }

 private:
  void ShowTotals(const GoalRows& totals) {
    const auto cells = Utility::GetRecycleChildren(objTotalCell.Get(), int(totals.size()));
    if (totals.empty()) return;
    const ResourceAchievement& last = *totals.back();
    sliderTotal->Set(Ratio(float(GetProgress(last)), float(last.completeParam1)));
    const AddItem* reward = last.addItems.empty() ? nullptr : &last.addItems[0];
    if (reward && cellTotalReward->InitToReward(*reward))
      cellTotalReward->RefreshCountText(Utility::SFormat("X{0}", reward->count));
    for (size_t i = 0; i < totals.size(); i++) {
      const ResourceAchievement* goal = totals[i];
      const bool isCompleted = MyPlayer::Get()->IsAchievementCompleted(goal->id);
      Node& cell = *cells[i];
      cell.SetAnchor({Ratio(float(goal->completeParam1), float(last.completeParam1)), 0.5f});
      cell.Find("Completed")->SetActive(isCompleted);
      cell.Find("GotReward")->SetActive(MyPlayer::Get()->IsAchievementGotReward(goal->id));
      cell.Find<Label>("Score")->SetLiteralText(std::to_string(goal->completeParam1));
      cell.Get<AnimatedButton>()->SetInteractable(isCompleted && !IsAsking(this));
      cell.Get<AnimatedButton>()->SetOnClick(this, [this, goal] { Claim(this, *goal, claim); });
    }
  }

  const ClaimOptions claim{.view = ClaimView::List, .withLoading = false};
  Ref<Cell_Item> cellTotalReward;
  Ref<Bar> sliderTotal;
  Ref<Node> objTotalCell;
  Ref<UITableView> table;
};
REGISTER(Popup_Event_LunarNewYear)
