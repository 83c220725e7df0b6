#pragma once
// Goals are achievements, quests, missions and the steps of passes.
#include "rules/Verdict.h"

class Owner;
struct ResourceAchievement;

bool IsRewarded(const Owner& owner, int goalID);                     // its reward is taken
bool IsLocked(const Owner& owner, const ResourceAchievement& goal);  // until the rewards of those before it are taken

// Its reward waits. Buttons, banners and dots ask this, and nothing else.
Verdict MayClaim(const Owner& owner, const ResourceAchievement& goal);
