/*
 * Answers questions about a clan's stats, wish item, maps and week from table rows and from
 * callbacks that give levels, stock and variables. It keeps no state, so an answer is as current
 * as the callbacks and the `now` passed in. MayRaiseClanStat builds on HasEnoughParentLevels,
 * AreChildrenConquered on IsConquered, and the last hour is measured back from StartOfNextWeek.
 */
#include "rules/ClanNumbers.h"

#include <algorithm>

#include "core/DateManager.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"

using namespace std::chrono;

bool HasEnoughParentLevels(const ResourceItem& stat, const StatLevels& levelOf) {
  // Level 1 adds nothing: parents at 4 and 1 give 3 + 0 = 3. Without parents the sum stays 0.
  int learnt = 0;
  for (int parent : stat.parentStats) learnt += levelOf(parent) - 1;
  return learnt >= stat.availableParentStatLevel;
}

Verdict MayRaiseClanStat(const ResourceItem& stat, const StatLevels& levelOf, const ClanStock& countOf) {
  const int level = levelOf(stat.id);
  if (level >= stat.maxLevel) return {StatusCode::CANNOT_DO_NOW, "Tab_Clan_Stat_IsMaxLevel"};
  // Item and count are read at the level being left, after the maximum has been ruled out.
  if (countOf(stat.levelUpItemID.Get(level)) < stat.levelUpCount.Get(level)) return {StatusCode::NOT_ENOUGH_ITEM};
  if (HasEnoughParentLevels(stat, levelOf)) return {};
  return {StatusCode::CANNOT_DO_NOW, "Tab_Clan_Stat_NotEnoughParentStat", {stat.availableParentStatLevel}};
}

bool IsClanResetOffer(const ResourceItem& row) {
  const AddItem* first = row.type == ItemType::SET ? row.addItems.GetSafe(0) : nullptr;
  auto& resets = ResourceManager::Get().GetItemsByTag(Tag::UTILITY_RESET_STATS);
  return first && !resets.empty() && first->id == resets[0]->id;
}

const ResourceItem* GetWishItem(DateTime now) {
  // Where dates overlap, the earlier row in the tag's list wins.
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByTag(Tag::WISH)) {
    if (Utility::IsWithinDates(*row, now)) return row;
  }
  return nullptr;
}

bool IsConquered(const ResourceMap& map, const ClanVariables& valueOf) {
  return map.clanvarID != 0 && valueOf(map.clanvarID) >= map.clanvarClearAmount;
}

bool AreChildrenConquered(const ResourceMap& map, const ClanVariables& valueOf) {
  // A map without children passes, as there is nothing left to conquer below it.
  return std::ranges::all_of(ResourceManager::Get().GetMapsByParent(map.id),
                             [&](const ResourceMap* child) { return IsConquered(*child, valueOf); });
}

bool HasRequiredClanvars(const ResourceMap& map, const ClanVariables& valueOf) {
  return std::ranges::all_of(map.clientClanvar, [&](auto& needed) { return valueOf(needed.key) >= needed.value; });
}

bool IsSunday(DateTime now) { return weekday(floor<days>(now)) == Sunday; }
bool IsLastHourOfWeek(DateTime now) { return StartOfNextWeek(now) - now <= 1h; }
DateTime StartOfNextWeek(DateTime now) { return DateManager::StartOfWeek(now) + days(7); }
