#pragma once
// What client and servers alike work out for the duel ladder: its season, who may enter, the price of a search, the
// shape of a team.
#include <functional>
#include <optional>

#include "core/Clock.h"
#include "net/messages/Names.h"
#include "rules/Verdict.h"

class Owner;
struct ResourceItem;

// As the ladder's row says.
struct LadderSeason {
  const ResourceItem* row = nullptr;  // null when the tables have no ladder
  int number = 0;
  std::optional<DateTime> startAt, untilAt, nextStartAt;
  bool isRunning = false;

  static LadderSeason At(DateTime now);
};

// Old enough, and with the characters of a whole team.
Verdict CheckRequirements(const Owner& me);

// In rubies. `entry` is the player's record of the ladder's row: free once its `until_at` is over, else ever dearer.
int GetSearchPrice(const ResourceItem& ladder, const network::TItem& entry, double now);

// --- Teams: three characters with three weapons and a piece of gear each, and pets. An id below 1 is an empty slot.

using Team = network::TPlayerRankHonorPreset;
using TeamItems = network::TPlayerRankHonorPresetDetail;
constexpr int teamSize = 3, weaponsOfEach = 3;
constexpr int defenseTeam = 0, teamCount = 4;  // of a player; the others attack

Team Padded(Team team);  // with exactly one entry for each slot
bool HasAllCharacters(const Team& team);
bool HasAllWeapons(const Team& team);

// `find` gives null for what the player does not have; that becomes an empty record, or is left out among the pets.
TeamItems ItemsOf(const Team& team, const std::function<const network::TItem*(int64_t id)>& find);
