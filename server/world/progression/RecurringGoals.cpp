// Goals of a day, a week or a season can be done again when the next one begins. What was reached by then and not taken
// comes by mail.
#include "core/YearlyDates.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Mail.h"
#include "server/model/Periods.h"

static bool IsOver(const ResourceAchievement& goal, const NewDay& day) {
  using enum AchievementType;
  using std::chrono::days;
  if (goal.type == DAILY || goal.type == DAILY2 || goal.type == DAILY_HIDDEN) return true;
  if (goal.type == WEEKLY || goal.ContainsTag(Tag::ACH_ADD_CLAN_RAID_SCORE)) return day.isNewWeek;
  const DateTime lastSeen = std::chrono::floor<days>(ServerDate()) - days(day.daysSince);
  return goal.untilAt && Utility::IsYearly(*goal.untilAt) && Utility::NextOf(*goal.untilAt, lastSeen) <= ServerDate();
}

// One that repeats may have been reached several times since its reward was taken.
static int RewardsWaiting(Account& account, const ResourceAchievement& goal) {
  if (StateOfGoal(account, goal.id) != GoalState::COMPLETED) return 0;
  const int times = GoalProgress(AchievementOf(account, goal.id)) / TargetOf(goal);
  return goal.ContainsTag(Tag::REPEAT) ? std::max(times, 1) : 1;
}

static void BeginAnew(Account& account, const NewDay& day) {
  Gifts untaken;
  for (const ResourceAchievement* goal : ResourceManager::Get().Achievements()) {
    if (!account.GoalRecord(goal->id) || !IsOver(*goal, day)) continue;
    if (const int times = RewardsWaiting(account, *goal)) untaken.MergeFrom(Draw(account, goal->addItems, times));
    if (StateOfGoal(account, goal->id) != GoalState::DISABLED) RestartGoal(account, *goal);
  }
  if (!untaken.empty()) SendMail(account, {.text = "Mail_UntakenRewards", .gifts = {untaken.begin(), untaken.end()}});
}

const OnNewDay onNewDay{BeginAnew};
