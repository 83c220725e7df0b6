#pragma once
// Whether a player may enter a map. The reasons come in the order in which players are told: what has to be achieved
// before, what it costs, the levels. Hunting fields ask for no levels.
#include <array>
#include <vector>

#include "engine/base/Enum.h"
#include "rules/Verdict.h"

class Owner;
struct ResourceMap;

ENUM(BlockPlayReason, NONE, ACHIEVEMENT_NOT_CLEAR, NOT_ENOUGH_MIN_LEVEL, NOT_ENOUGH_MIN_WORLD_LEVEL,
     NOT_ENOUGH_MIN_REALM_LEVEL, NOT_ENOUGH_MAX_LEVEL, NOT_ENOUGH_MAX_WORLD_LEVEL, NOT_ENOUGH_MAX_REALM_LEVEL,
     NOT_ENOUGH_TICKET, NOT_ENTRY_TIME, NOT_ENOUGH_TIME)
Verdict VerdictOn(BlockPlayReason reason, const ResourceMap& map);

// `canPay` is what the caller knows of the price.
BlockPlayReason GetBlockPlayReason(const Owner& owner, const ResourceMap& map, bool canPay = true);
BlockPlayReason BlockedByLevels(const Owner& owner, const ResourceMap& map);
BlockPlayReason BlockedByLeastLevels(const Owner& owner, const ResourceMap& map);  // whoever is above them may enter

Verdict MayEnter(const Owner& owner, const ResourceMap& map, bool canPay = true);  // the same in words

// A map tagged LOCK_POWER lets in only who has its `battlePower`.
Verdict HasPowerFor(float power, const ResourceMap& map);

// --- For those who tell everything at once

std::vector<int> MissingGoals(const Owner& owner, const ResourceMap& map);

// Three levels: the player's, the world's and the realm's
struct LevelBounds {
  BlockPlayReason tooLow, tooHigh;
  int least, below;  // 0 for no bound
};
std::array<LevelBounds, 3> BoundsOf(const ResourceMap& map);
std::array<int, 3> LevelsOf(const Owner& owner);
