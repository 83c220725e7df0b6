#pragma once
// Missions are offered, and run only once they are started.
#include "core/Clock.h"
#include "rules/Verdict.h"

class Owner;
struct ResourceAchievement;
struct ResourceItem;
struct ResourceMap;

int MissionGradeOf(const Owner& owner);                       // 1 at first
int OfMissionGrade(const Owner& owner, const char* tunable);  // which has a number for each grade
int DailyMissionsADay(const Owner& owner);

// All weapons of the player's grade, while that keeps him from a promotion; else null
const ResourceItem* LackingMasteryOf(const Owner& owner);

// A mission's own map is open while the mission runs.
Verdict IsMissionOn(const Owner& owner, const ResourceMap& map, DateTime now);
// Whether one that is offered may begin.
Verdict MayStart(const Owner& owner, const ResourceAchievement& mission, DateTime now);
