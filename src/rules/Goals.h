#pragma once
// Goals are achievements, quests, missions and the steps of passes.
#include <string>
#include <vector>

#include "rules/Verdict.h"

class Owner;
struct ResourceAchievement;
struct ResourceMap;
struct ResourceUnit;

bool IsRewarded(const Owner& owner, int goalID);                     // its reward is taken
bool IsLocked(const Owner& owner, const ResourceAchievement& goal);  // until the rewards of those before it are taken
bool IsForLevelOf(const Owner& owner, const ResourceAchievement& goal);  // also of the world and the realm

Verdict MayClaim(const Owner& owner, const ResourceAchievement& goal);  // its reward waits, also while it is locked
// The same for dots and banners of screens that leave out what is locked.
bool HasRewardOnShow(const Owner& owner, const ResourceAchievement& goal);

// --- Where it is worked for

bool LivesOn(const ResourceUnit& monster, const ResourceMap& field);
// The hunting fields that a goal names by itself, its monster or its thing; none for what is done anywhere.
std::vector<const ResourceMap*> FieldsOf(const ResourceAchievement& goal);
// The screen behind "Go", "" for none. Where a goal of an event names none but its own, that of the game whose points
// it counts.
std::string WayTo(const ResourceAchievement& goal);
