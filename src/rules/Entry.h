#pragma once
// Whether a player may enter a map. The reasons come in the order in which players are told: what has to be achieved
// before, what it costs, the levels. Hunting fields ask for no levels.
#include <array>
#include <vector>

#include "rules/Verdict.h"

class Owner;
struct ResourceMap;

inline const Verdict tooFewTickets{StatusCode::NOT_ENOUGH_TICKET, "Raid_BlockPlay_NOT_ENOUGH_TICKET"};
inline const Verdict notAtThisHour{StatusCode::CANNOT_DO_NOW, "Raid_BlockPlay_NOT_ENTRY_TIME"};

// `mayPay` is what the caller knows of the price.
Verdict MayEnter(const Owner& owner, const ResourceMap& map, const Verdict& mayPay = {});
Verdict HasLevelsFor(const Owner& owner, const ResourceMap& map);
Verdict HasLeastLevelsFor(const Owner& owner, const ResourceMap& map);  // whoever is above them may enter

// A map tagged LOCK_POWER lets in only who has its `battlePower`.
Verdict HasPowerFor(float power, const ResourceMap& map);

// --- For those who tell everything at once

std::vector<int> MissingGoals(const Owner& owner, const ResourceMap& map);

struct LevelBounds {
  const char* name;       // as the texts have it
  int own, least, below;  // 0 for no bound
};
// The player's level, the world's and the realm's
std::array<LevelBounds, 3> LevelsFor(const Owner& owner, const ResourceMap& map);
