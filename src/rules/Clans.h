#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "net/messages/Names.h"
#include "rules/Verdict.h"

class Owner;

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
