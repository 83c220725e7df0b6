/*
 * Turns what players do into progress on goals and completes those that reach their target. A deed
 * passes through Apply, which picks the goals it fits, and SetProgress, which stores the figure
 * and may in turn advance the mission that a step belongs to. Progress and state live in the
 * account's achievement records; until a goal has one, its row decides its state. At sign-in the
 * running goals are measured against their rows again.
 */
#include "server/model/Goals.h"

#include <algorithm>

#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "server/Accounts.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"
#include "server/model/Periods.h"

using network::TAchievement;

namespace {

std::vector<DeedListeners::Listener>& AllListeners() {
  // Made at the first call, so listeners that other files register during static initialisation
  // find it ready, in whatever order those files are initialised.
  static std::vector<DeedListeners::Listener> all;
  return all;
}

bool IsOpenFromStart(const ResourceAchievement& goal) {
  return goal.forceInitialOpen || (goal.initialOpen && !goal.IsMission());
}

// One that repeats goes on counting while its reward waits.
bool Runs(Account& account, const ResourceAchievement& goal) {
  int state = StateOfGoal(account, goal.id);
  if (state != GoalState::DOING && !(state == GoalState::COMPLETED && goal.ContainsTag(Tag::REPEAT))) return false;
  const TAchievement* own = account.GoalRecord(goal.id);
  bool isLate = own && own->until_at() != 0 && own->until_at() <= ServerSeconds();
  // A parent that is merely completed still locks the goal; its reward must have been taken.
  bool isLocked = goal.parentID != 0 && StateOfGoal(account, goal.parentID) < GoalState::GOT_REWARD;
  return !isLate && !isLocked && IsRunning(goal.startAt, goal.untilAt);
}

void SetProgress(Account& account, const ResourceAchievement& goal, int64_t progress) {
  TAchievement& own = AchievementOf(account, goal.id);
  // With a target of 10, a progress of 25 is stored as 10, but as 25 for a goal that repeats, so
  // that UseUpGoal can use up the surplus.
  GoalProgress.Set(own, int(std::min<int64_t>(progress, goal.ContainsTag(Tag::REPEAT) ? INT32_MAX : TargetOf(goal))));
  // A repeating goal that is already completed stops here, so its further progress doesn't advance
  // the mission a second time.
  if (GoalProgress(own) < TargetOf(goal) || own.state() != GoalState::DOING) return;
  own.set_state(GoalState::COMPLETED);
  // The steps of a quest count when their rewards are taken; those of a mission have none.
  const ResourceAchievement* mission = goal.IsMission() ? ResourceAchievement::Get(goal.mainID) : nullptr;
  if (mission) AdvanceGoal(account, *mission);
}

void Apply(Account& account, Deed deed, bool adds) {
  if (deed.count < 1) return;
  // The deed is a copy, and the listeners below get it with the map filled in.
  if (deed.mapID == 0) deed.mapID = account.Player().public_().current_map_id();
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(deed.tag)) {
    // A 0 in the row fits anything. A deed without a detail also fits a row that names one in
    // param2.
    bool fits = (goal->currentMapID == 0 || goal->currentMapID == deed.mapID) &&
                (goal->param1 == 0 || goal->param1 == deed.what) &&
                (deed.detail == 0 || goal->param2 == 0 || goal->param2 == deed.detail);
    if (!fits || !Runs(account, *goal)) continue;
    int64_t before = GoalProgress(AchievementOf(account, goal->id));
    SetProgress(account, *goal, adds ? before + deed.count : std::max(before, deed.count));
  }
  // Listeners hear of the deed after the goals have moved, even if it fitted none.
  for (auto& listener : AllListeners()) {
    if (listener.tag == deed.tag) listener.hear(account, deed);
  }
}

// The rows may ask for less than at the last visit, or for fewer steps.
void CompleteWhatIsReached(Account& account) {
  // Collected first, because SetProgress can add records to the list that the loop above walks
  // through.
  std::vector<const ResourceAchievement*> running;
  for (const TAchievement& own : account.Record().achievements()) {
    const ResourceAchievement* goal = ResourceAchievement::Get(own.id());
    if (goal && own.state() == GoalState::DOING && Runs(account, *goal)) running.push_back(goal);
  }
  for (const ResourceAchievement* goal : running) {
    auto isDone = [&](int step) { return StateOfGoal(account, step) >= GoalState::COMPLETED; };
    const bool countsSteps = goal->IsMission() && goal->completeParam1 == 0 && !goal->subIDs.empty();
    const int64_t before = GoalProgress(AchievementOf(account, goal->id));
    // A mission without a figure of its own is counted afresh from its steps. Other goals keep
    // their progress: if 7 were reached and the target fell from 10 to 5, SetProgress now
    // completes the goal.
    const int64_t now = countsSteps ? std::ranges::count_if(goal->subIDs, isDone) : before;
    if (now != before || now >= TargetOf(*goal)) SetProgress(account, *goal, now);
  }
}

const OnSignIn onSignIn{CompleteWhatIsReached};

}  // namespace

void CountDeed(Account& account, Deed deed) { Apply(account, deed, true); }
void ReachInDeed(Account& account, Deed deed) { Apply(account, deed, false); }

DeedListeners::DeedListeners(std::initializer_list<Listener> listeners) {
  AllListeners().insert(AllListeners().end(), listeners);
}

// --- One goal

int StateOfGoal(Account& account, int id) {
  if (const TAchievement* own = account.GoalRecord(id)) return own->state();
  const ResourceAchievement* goal = ResourceAchievement::Get(id);
  return goal && IsOpenFromStart(*goal) ? GoalState::DOING : GoalState::DISABLED;
}

TAchievement& AchievementOf(Account& account, int id) {
  network::TAccount& record = account.Record();  // so that the client hears of a change before the reply
  if (const TAchievement* known = account.GoalRecord(id)) return const_cast<TAchievement&>(*known);
  // Taken from the row while there is no record, so that beginning one doesn't change the state.
  const int state = StateOfGoal(account, id);
  TAchievement& added = *record.add_achievements();
  added.set_id(id);
  added.set_state(state);
  return added;
}

int TargetOf(const ResourceAchievement& goal) {
  // The row's figure, else the number of steps, and at least 1, so that no goal is reached with a
  // progress of 0.
  return goal.completeParam1 > 0 ? goal.completeParam1 : std::max(int(goal.subIDs.size()), 1);
}

void AdvanceGoal(Account& account, const ResourceAchievement& goal, int64_t more) {
  if (Runs(account, goal)) SetProgress(account, goal, GoalProgress(AchievementOf(account, goal.id)) + more);
}

void UseUpGoal(Account& account, const ResourceAchievement& goal) {
  TAchievement& own = AchievementOf(account, goal.id);
  GoalProgress.Set(own, std::max(GoalProgress(own) - TargetOf(goal), 0));
  // With a target of 10, a progress of 25 falls to 15 and the goal stays completed; the next use
  // leaves 5 and it runs again.
  if (GoalProgress(own) < TargetOf(goal)) own.set_state(GoalState::DOING);
}

void RestartGoal(Account& account, const ResourceAchievement& goal, int state) {
  TAchievement& own = AchievementOf(account, goal.id);
  // Drops the progress and the deadline too, hence the id has to be set again.
  own.Clear();
  own.set_id(goal.id);
  own.set_state(state);
}

void RestartGoals(Account& account, AchievementType type) {
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByType(type)) {
    if (IsOpenFromStart(*goal)) RestartGoal(account, *goal);
  }
}
