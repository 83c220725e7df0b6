/*
 * Restarts the three daily kinds of goals on each new day, and the weekly ones if it begins a
 * week.
 */
#include "server/Subjects.h"
#include "server/model/Goals.h"

namespace {

void BeginAnew(Account& account, const NewDay& day) {
  using enum AchievementType;
  for (AchievementType type : {DAILY, DAILY2, DAILY_HIDDEN}) RestartGoals(account, type);
  if (day.isNewWeek) RestartGoals(account, WEEKLY);
}

const OnNewDay onNewDay{BeginAnew};

}  // namespace
