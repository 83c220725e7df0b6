#pragma once
// Goals are achievements, quests, missions and the steps of passes.
#include "rules/Verdict.h"

class Owner;
struct ResourceAchievement;

bool IsRewarded(const Owner& owner, int goalID);  // its reward is taken
bool IsLockedByParent(const Owner& owner,
                      const ResourceAchievement& goal);  // until the rewards of those before it are taken
bool IsForLevelOf(const Owner& owner, const ResourceAchievement& goal);  // also of the world and the realm

Verdict MayClaim(const Owner& owner, const ResourceAchievement& goal);  // its reward waits, also while it is locked
// The same for dots and banners, which leave out what is locked.
bool CanNotice(const Owner& owner, const ResourceAchievement& goal, bool checkParent = true);
