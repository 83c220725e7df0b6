// Missions run only once they are started.
#include "net/messages/players.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"

namespace {

const ResourceAchievement& GoalIn(int state, Account& account, int id) {
  const ResourceAchievement* goal = ResourceAchievement::Get(id);
  if (!goal) throw Refusal{StatusCode::NOT_EXIST_ACHIEVEMENT};
  if (StateOfGoal(account, id) != state) throw Refusal{StatusCode::CANNOT_DO_NOW};
  return *goal;
}

void RestartSteps(Account& account, const ResourceAchievement& mission, int state) {
  for (int id : mission.subIDs) {
    if (const ResourceAchievement* step = ResourceAchievement::Get(id)) RestartGoal(account, *step, state);
  }
}

network::StartAchievement::Result Start(WorldPlayer& me, const network::StartAchievement& request) {
  const ResourceAchievement& mission = GoalIn(GoalState::READY, me.Me(), request.id());
  network::TAchievement& own = AchievementOf(me.Me(), mission.id);
  own.set_state(GoalState::DOING);
  if (mission.timeLimitSeconds > 0) own.set_until_at(ServerSeconds() + uint32_t(mission.timeLimitSeconds));
  RestartSteps(me.Me(), mission, GoalState::DOING);
  return {};
}

network::DisableAchievement::Result GiveUp(WorldPlayer& me, const network::DisableAchievement& request) {
  const ResourceAchievement& mission = GoalIn(GoalState::DOING, me.Me(), request.id());
  if (!mission.IsMission()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  RestartGoal(me.Me(), mission, GoalState::DISABLED);
  RestartSteps(me.Me(), mission, GoalState::DISABLED);
  return {};
}

const Handlers handlers{Start, GiveUp};

}  // namespace
