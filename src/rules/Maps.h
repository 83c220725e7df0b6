#pragma once
// What client and servers work out alike from a map's row.
#include <vector>

#include "core/Clock.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"

class Owner;
struct ResourceItem;

// Where players are at home. Event grounds are of the same type, but no row of a list leads there.
inline bool IsTown(const ResourceMap& map) { return map.type == MapType::LOBBY && map.visible; }

inline bool AllowsFocusHunt(const ResourceMap& map) { return map.IsHuntable() && !map.ContainsTag(Tag::NO_FOCUS_HUNT); }

std::vector<const ResourceMap*> GetFields();  // of all roads outside of the realm

const ResourceMap* GetCompletedTopConquer(const Owner&);  // the last one on the road; null before the first

// How many times its rewards a map gives on that day: 1, or more on the weekday of one of its events.
int GetRewardMultiplier(const ResourceMap& map, DateTime now);

// How much experience a field gives at a level: all of it at its own. Kind 1 is plain, 2 world and 3 realm.
double GetLevelPercent(int fieldLevel, int level, int kind);

// What a player's adaptive force makes of the damage on a field that asks for some
struct AdaptiveEffect {
  double dealtPercent, takenPercent;
};
AdaptiveEffect GetAdaptiveEffect(double force, double required);

// --- Reward groups, by floors. Those of runs that have come so far are in rules/Best.h.

constexpr int chestGroups = 1'000'000;                                // added to a floor
const AddItemGroup* FindRewardGroup(const ResourceMap& map, int id);  // null when there is none

const ResourceMap::Wave* FindFloor(const ResourceMap& tower, int floor);  // null when there is none
int WithChestBonus(int count, float bonusPercent);

// What a player's passes add to the tower's keys and chests
struct TowerBonus {
  int keys = 0;
  float chestPercent = 0;
  const ResourceItem* pass = nullptr;  // the first of them; null without any
};
TowerBonus TowerBonusOf(const Owner& owner);

// --- Worlds that are opened with tickets for the rest of the week

inline bool NeedsWorldTicket(const ResourceMap& map) { return map.world > 0 && map.ticket > 0; }
bool IsWorldClosed(const Owner& owner, const ResourceMap& map, DateTime now);
const ResourceMap& GetFirstMapOfWorld(const ResourceMap& map);  // which has the price
int GetEntryLeftTime(DateTime now);                             // seconds of the week
int GetRequireTicketCount(const ResourceMap& first, DateTime now);

// How many keys or tickets come back in so many seconds, when `held` are there.
int GetRegenerated(const ResourceItem& ticket, int64_t seconds, int64_t held, int limit);
