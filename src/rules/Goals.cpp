#include "rules/Goals.h"

#include "data/ResourceAchievement.h"
#include "net/messages/players.pb.h"
#include "rules/Owner.h"

using State = ResourceAchievement::State;

bool IsRewarded(const Owner& owner, int goalID) {
  const network::TAchievement* goal = owner.GoalRecord(goalID);
  return goal && goal->state() > State::COMPLETED;
}

bool IsLocked(const Owner& owner, const ResourceAchievement& goal) {
  auto locks = [&](int parent) { return parent > 0 && !IsRewarded(owner, parent); };
  return locks(goal.parentID) || locks(goal.clientParentID);
}

Verdict MayClaim(const Owner& owner, const ResourceAchievement& goal) {
  const network::TAchievement* own = owner.GoalRecord(goal.id);
  const bool isCompleted = own && own->state() == State::COMPLETED;
  return isCompleted ? Verdict() : Verdict{StatusCode::CANNOT_DO_NOW, "Refusal_NoReward"};
}

bool HasRewardOnShow(const Owner& owner, const ResourceAchievement& goal) {
  return MayClaim(owner, goal) && !IsLocked(owner, goal);
}
