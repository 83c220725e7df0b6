#pragma once
// How far the player has come this week on the ladder of goals with a tag. A tap takes the lowest reward that waits,
// or tells what the current grade pays:  <WeeklyGradeRow tag="ACH_RAID_GLOBAL_DAMAGE"/>
#include <functional>
#include <set>
#include <utility>
#include <vector>

#include "core/EventBehaviour.h"
#include "data/Tag.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "shell/items/ItemRules.h"

struct ResourceAchievement;

class WeeklyGradeRow final : public EventBehaviour {
  FIELDS(EventBehaviour, tag, rewardsTitle, txtGrade, bar, imgPrize, goReady)
  ACTIONS(OnRewards)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  void Refresh() override;
  bool HasGrades() const { return GetLadder().current; }

  std::function<void(const ItemList&)> taken;  // hears what a reward has brought

 private:
  struct Ladder {
    const ResourceAchievement *current = nullptr, *last = nullptr;  // null without grades
    int grade = 0, progress = 0;                                    // of the current one
    std::vector<std::pair<int, int>> completed;                     // goal and grade, of those whose reward waits
  };
  Ladder GetLadder() const;
  void OnRewards();

  Tag tag = Tag::UNKNOWN;
  std::string rewardsTitle;  // {0}: the grade
  std::set<int> asked;       // goals whose reward is asked for no more before the screen opens anew
  Ref<Label> txtGrade;
  Ref<Bar> bar;
  Ref<Image> imgPrize;  // what the last grade pays first
  Ref<Node> goReady;
};
