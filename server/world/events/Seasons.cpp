// Goals that have a season can be done again when it returns. What was reached and not taken by its end comes by mail.
#include "core/YearlyDates.h"
#include "data/ResourceManager.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Mail.h"
#include "server/model/Periods.h"

namespace {

bool HasEndedSince(const ResourceAchievement& goal, DateTime lastSeen) {
  return goal.untilAt && Utility::IsYearly(*goal.untilAt) && Utility::NextOf(*goal.untilAt, lastSeen) <= ServerDate();
}

void EndSeasons(Account& account, const NewDay& day) {
  using std::chrono::days;
  const DateTime lastSeen = std::chrono::floor<days>(ServerDate()) - days(day.daysSince);
  Gifts untaken;
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievements()) {
    if (!account.GoalRecord(goal->id) || !HasEndedSince(*goal, lastSeen)) continue;
    if (StateOfGoal(account, goal->id) == GoalState::COMPLETED) untaken.MergeFrom(Draw(account, goal->addItems));
    RestartGoal(account, *goal);
  }
  if (!untaken.empty()) SendMail(account, {.text = "Mail_SeasonRewards", .gifts = {untaken.begin(), untaken.end()}});
}

const OnNewDay onNewDay{EndSeasons};

}  // namespace
