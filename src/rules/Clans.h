#pragma once
// What client and servers decide alike about a clan: who joins it and what its members may, its stats, and the maps
// that it opens together.
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "core/Clock.h"
#include "net/messages/Names.h"
#include "rules/Verdict.h"

class Owner;
struct ResourceItem;
struct ResourceMap;

namespace ClanRole {
constexpr int NORMAL = 0, SUB_MASTER = 900, MASTER = 1000;
}
namespace ClanJoinType {
constexpr int IMMEDIATE = 0, REQUEST = 1, PRIVATE = 2, COUNT = 3;
}
// What sub-masters may do, as bits of `subMasterPermission`.
namespace ClanSubMasterPermissionFlag {
constexpr int CHANGE_CLAN_DESC = 1, CHANGE_CLAN_NOTICE = 2, ALLOW_JOIN_REQUEST = 4, KICK_CLAN_PLAYER = 8;
constexpr bool GetIsPossible(int permission, int flag) { return permission & flag; }
}  // namespace ClanSubMasterPermissionFlag

// --- Joining

Verdict MayJoinAClan(const Owner& player);  // not while in one, nor for a day after leaving one
// On its terms, and while there is a seat. The clan has its members; how strong the player is only the caller knows.
Verdict CheckClanJoinable(const network::TClan& clan, const Owner& player, float power);

// --- What its members may

int RoleIn(const network::TClan& clan, int64_t playerID);
// The master may do everything, a sub-master what the clan allows, others nothing.
bool IsAllowed(const network::TClan& clan, int role, int flag);

// A notice as it is sent: pairs of blanks are left out.
std::string ToNotice(std::string_view text);

// The clan as far as its entry in a list tells, without members.
network::TClan ToClan(const network::TClanStub& stub);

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
