/*
 * Tells from the player's goal records and level whether a goal is open, suits the player and has
 * a reward to take. A goal moves through ordered states, and both tests of rewards compare with
 * COMPLETED: at it the reward waits, beyond it the reward is taken.
 */
#include "rules/Goals.h"

#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "net/messages/players.pb.h"
#include "rules/Owner.h"

using State = ResourceAchievement::State;

bool IsRewarded(const Owner& owner, int goalID) {
  const network::TAchievement* goal = owner.GoalRecord(goalID);
  return goal && goal->state() > State::COMPLETED;
}

bool IsLockedByParent(const Owner& owner, const ResourceAchievement& goal) {
  auto locks = [&](int parent) { return parent > 0 && !IsRewarded(owner, parent); };
  // Both parents must be rewarded, not merely completed; an id of 0 stands for no parent.
  return locks(goal.parentID) || locks(goal.clientParentID);
}

bool IsForLevelOf(const Owner& owner, const ResourceAchievement& goal) {
  auto& known = owner.PlayerRecord().public_();
  // A highest level of 0 leaves the range open: 10 to 0 admits level 10 and all above.
  auto isWithin = [](int level, int least, int most) { return level >= least && (most == 0 || level <= most); };
  return isWithin(known.level(), goal.minLevel, goal.maxLevel) &&
         isWithin(known.world_level(), goal.minWorldLevel, goal.maxWorldLevel) &&
         isWithin(known.realm_level(), goal.minRealmLevel, goal.maxRealmLevel);
}

Verdict MayClaim(const Owner& owner, const ResourceAchievement& goal) {
  const network::TAchievement* own = owner.GoalRecord(goal.id);
  const bool isCompleted = own && own->state() == State::COMPLETED;
  return isCompleted ? Verdict() : Verdict{StatusCode::CANNOT_DO_NOW, "Refusal_NoReward"};
}

bool CanNotice(const Owner& owner, const ResourceAchievement& goal, bool checkParent) {
  return MayClaim(owner, goal) && !(checkParent && IsLockedByParent(owner, goal));
}
