/*
 * Decides from a clan's message, a player's record and the tables what is allowed, and reports the
 * first obstacle found as a Verdict. Joining takes two separate checks: MayJoinAClan looks at the
 * player alone, CheckClanJoinable at the terms of one clan, and neither calls the other. For
 * members, RoleIn finds the role that IsAllowed then weighs against the clan's permission bits.
 * Stats and maps are read through callbacks, so the caller decides where levels, stock and
 * variables come from.
 */
#include "rules/Clans.h"

#include <algorithm>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/messages/clans.pb.h"
#include "net/messages/players.pb.h"
#include "rules/Owner.h"

using namespace std::chrono;

// --- Joining

Verdict MayJoinAClan(const Owner& player) {
  if (player.PlayerRecord().public_().clan_id() != 0) return {StatusCode::ALREADY_JOINED_CLAN};
  // Owning any CLAN_CONST keeps the player out, so the wait ends when AmountOf no longer counts
  // it.
  return {AmountOf(player, ItemIDs::CLAN_CONST) > 0 ? StatusCode::CLAN_24H_RESTRICTION : StatusCode::SUCCESS};
}

Verdict CheckClanJoinable(const network::TClan& clan, const Owner& player, float power) {
  // Seats come before level and power, so a full clan is reported as full even to a player who is
  // too weak for it.
  if (clan.players_size() >= clan.max_players()) return {StatusCode::CLAN_FULL};
  if (player.PlayerRecord().public_().level() < clan.min_level()) return {StatusCode::NOT_ENOUGH_LEVEL};
  return {power < float(clan.min_power()) ? StatusCode::NOT_ENOUGH_POWER : StatusCode::SUCCESS};
}

// --- Members

int RoleIn(const network::TClan& clan, int64_t playerID) {
  for (auto& player : clan.players()) {
    if (player.id() == playerID) return player.clan().role();
  }
  // A stranger gets the same answer as an ordinary member, so this can't tell whether someone
  // belongs to the clan.
  return ClanRole::NORMAL;
}

bool IsAllowed(const network::TClan& clan, int role, int flag) {
  // With a permission of 5 (1 + 4), flag 4 is allowed and flag 2 is not. A flag of several bits
  // passes as soon as one of them is set.
  if (role == ClanRole::SUB_MASTER) return clan.sub_master_permission() & flag;
  return role == ClanRole::MASTER;
}

std::string ToNotice(std::string_view text) {
  std::string notice;
  for (size_t i = 0; i < text.size(); i++) {
    // Both blanks of a pair go, so "a  b" becomes "ab", while of three blanks the last stays. At
    // the last character substr gives a single one, which can't match.
    if (text.substr(i, 2) == "  ") {
      i++;
    } else {
      notice += text[i];
    }
  }
  // Trimming comes last because an odd blank can be left over at either end.
  return std::string(Utility::Trim(notice));
}

network::TClan ToClan(const network::TClanStub& stub) {
  // The result has no players: CheckClanJoinable would count no seat as taken, and RoleIn would
  // answer NORMAL for everyone.
  network::TClan clan;
  clan.set_id(stub.id());
  clan.set_name(stub.name());
  clan.set_emblem_id(stub.emblem_id());
  clan.set_master(stub.master_player_name());
  clan.set_level(stub.level());
  clan.set_max_players(stub.max_players());
  clan.set_min_level(stub.min_level());
  clan.set_min_power(stub.min_power());
  clan.set_total_power(stub.total_power());
  return clan;
}

// --- Stats

bool HasEnoughParentLevels(const ResourceItem& stat, const StatLevels& levelOf) {
  int learnt = 0;
  for (int parent : stat.parentStats) learnt += levelOf(parent) - 1;
  // A stat that asks for 0 parent levels is open from the start.
  return learnt >= stat.availableParentStatLevel;
}

Verdict MayRaiseClanStat(const ResourceItem& stat, const StatLevels& levelOf, const ClanStock& countOf) {
  const int level = levelOf(stat.id);
  if (level >= stat.maxLevel) return {StatusCode::CANNOT_DO_NOW, "Tab_Clan_Stat_IsMaxLevel"};
  if (countOf(stat.levelUpItemID.Get(level)) < stat.levelUpCount.Get(level)) return {StatusCode::NOT_ENOUGH_ITEM};
  // Parents are checked last, so a clan that lacks both items and parent levels hears about the
  // items.
  if (HasEnoughParentLevels(stat, levelOf)) return {};
  return {StatusCode::CANNOT_DO_NOW, "Tab_Clan_Stat_NotEnoughParentStat", {stat.availableParentStatLevel}};
}

bool IsClanResetOffer(const ResourceItem& row) {
  const AddItem* first = row.type == ItemType::SET ? row.addItems.GetSafe(0) : nullptr;
  auto& resets = ResourceManager::Get().GetItemsByTag(Tag::UTILITY_RESET_STATS);
  // Only the set's first content is compared, and only with the first row of the tag, so the order
  // in both lists matters.
  return first && !resets.empty() && first->id == resets[0]->id;
}

const ResourceItem* GetWishItem(DateTime now) {
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByTag(Tag::WISH)) {
    if (Utility::IsWithinDates(*row, now)) return row;
  }
  return nullptr;
}

// --- Maps

bool IsConquered(const ResourceMap& map, const ClanVariables& valueOf) {
  // Without a variable a map can't be conquered, and as a child it keeps AreChildrenConquered
  // false for its parent.
  return map.clanvarID != 0 && valueOf(map.clanvarID) >= map.clanvarClearAmount;
}

bool AreChildrenConquered(const ResourceMap& map, const ClanVariables& valueOf) {
  return std::ranges::all_of(ResourceManager::Get().GetMapsByParent(map.id),
                             [&](const ResourceMap* child) { return IsConquered(*child, valueOf); });
}

bool HasRequiredClanvars(const ResourceMap& map, const ClanVariables& valueOf) {
  return std::ranges::all_of(map.clientClanvar, [&](auto& needed) { return valueOf(needed.key) >= needed.value; });
}

bool IsSunday(DateTime now) { return weekday(floor<days>(now)) == Sunday; }
// Exactly one hour left already counts; 61 minutes do not.
bool IsLastHourOfWeek(DateTime now) { return StartOfNextWeek(now) - now <= 1h; }
DateTime StartOfNextWeek(DateTime now) { return DateManager::StartOfWeek(now) + days(7); }
