#pragma once
#include <functional>
#include <utility>
#include <vector>

#include "data/ResourceMap.h"
#include "shell/items/ItemRules.h"

class UIPopup;
struct ResourceAchievement;

// What one grade of a boss's or an event's ladder pays: Popup_JoinYearOneBossRoom_Rewards
void ShowGradeRewards(int grade, const ResourceAchievement& achievement);

// How far the player has come this week on the ladder of goals with a tag
struct WeeklyGrade {
  const ResourceAchievement *current = nullptr, *last = nullptr;  // null without grades
  int grade = 0, progress = 0;                                    // of the current one
  std::vector<std::pair<int, int>> completed;                     // goal and grade, of those whose reward waits

  const Picture* Prize() const;  // what the last grade pays first
};
WeeklyGrade GetWeeklyGrade(Tag tag);
// Takes the lowest reward that waits. Without one it shows what the current grade pays.
void TakeGradeReward(UIPopup* owner, const WeeklyGrade& week, const char* titleKey,
                     std::function<void(const ItemList&)> taken = {});
