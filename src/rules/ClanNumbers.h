#pragma once
// What client and servers work out alike about a clan: its stats, the maps that it opens together, and their hours.
#include <functional>

#include "core/Clock.h"
#include "rules/Verdict.h"

struct ResourceItem;
struct ResourceMap;

// --- Stats. One of level 1 is not learnt yet.

using StatLevels = std::function<int(int statID)>;
using ClanStock = std::function<int64_t(int dataID)>;
bool HasEnoughParentLevels(const ResourceItem& stat, const StatLevels& levelOf);
Verdict MayRaiseClanStat(const ResourceItem& stat, const StatLevels& levelOf, const ClanStock& countOf);
bool IsClanResetOffer(const ResourceItem& row);  // what the master buys to take all stats back

const ResourceItem* GetWishItem(DateTime now);  // the one that runs then, or null

// --- Maps, by the clan's variables

using ClanVariables = std::function<int64_t(int varID)>;
bool IsConquered(const ResourceMap& map, const ClanVariables& valueOf);
bool AreChildrenConquered(const ResourceMap& map, const ClanVariables& valueOf);  // a chain is cleared towards its root
bool HasRequiredClanvars(const ResourceMap& map, const ClanVariables& valueOf);

// The week is counted up: raids with difficulties rest all Sunday, those of one map in its last hour.
bool IsSunday(DateTime now);
bool IsLastHourOfWeek(DateTime now);
DateTime StartOfNextWeek(DateTime now);
