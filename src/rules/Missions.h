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

const ResourceItem* MasteryOf(int grade);                  // of all weapons of that grade; null when there is none
const ResourceItem* LackingMasteryOf(const Owner& owner);  // what keeps the player from a promotion, if anything does
std::string HowToMaster(const ResourceItem& mastery);      // the key of a text

// A mission's own map is open while the mission runs.
Verdict IsMissionOn(const Owner& owner, const ResourceMap& map, DateTime now);
// Whether one that is offered may begin.
Verdict MayStart(const Owner& owner, const ResourceAchievement& mission, DateTime now);
