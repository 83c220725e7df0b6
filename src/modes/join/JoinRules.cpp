#include "modes/join/JoinRules.h"

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "rules/Periods.h"
#include "shell/player/MyPlayer.h"

namespace {

using enum BlockPlayReason;

// In the order in which they are tested
constexpr struct {
  BlockPlayReason reason;
  int ResourceMap::* bound;
  int (MyPlayer::*own)() const;
  bool isMost;
} levelBounds[] = {
    {NOT_ENOUGH_MIN_LEVEL, &ResourceMap::level, &MyPlayer::Level, false},
    {NOT_ENOUGH_MAX_LEVEL, &ResourceMap::maxLevel, &MyPlayer::Level, true},
    {NOT_ENOUGH_MIN_WORLD_LEVEL, &ResourceMap::worldLevel, &MyPlayer::WorldLevel, false},
    {NOT_ENOUGH_MAX_WORLD_LEVEL, &ResourceMap::maxWorldLevel, &MyPlayer::WorldLevel, true},
    {NOT_ENOUGH_MIN_REALM_LEVEL, &ResourceMap::realmLevel, &MyPlayer::RealmLevel, false},
    {NOT_ENOUGH_MAX_REALM_LEVEL, &ResourceMap::maxRealmLevel, &MyPlayer::RealmLevel, true},
};

}  // namespace

BlockPlayReason GetBlockPlayReason(const ResourceMap& map, const ResourceItem* ticket) {
  if (GetPendingAchievement(map)) return ACHIEVEMENT_NOT_CLEAR;
  if (!ticket) return NONE;
  if (!HasTicketsFor(map, *ticket) && !IsTicketBuyable(*ticket)) return NOT_ENOUGH_TICKET;
  return GetLevelBlockReason(map);
}

BlockPlayReason GetLevelBlockReason(const ResourceMap& map) {
  for (auto [reason, bound, own, isMost] : levelBounds) {
    if (map.*bound > 0 && ((MyPlayer::Get()->*own)() >= map.*bound) == isMost) return reason;
  }
  return NONE;
}

int GetPendingAchievement(const ResourceMap& map) {
  for (int id : map.achievementIDs) {
    if (!MyPlayer::Get()->IsAchievementCompletedOrGotReward(id)) return id;
  }
  return 0;
}

std::string GetBlockPlayText(const ResourceMap& map, BlockPlayReason reason) {
  if (reason == ACHIEVEMENT_NOT_CLEAR) {
    const ResourceAchievement* pending = ResourceAchievement::Get(GetPendingAchievement(map));
    if (pending && !pending->desc.empty()) return pending->desc;
    return L("Raid_BlockPlay_PREVIOUS_LEVEL_NOT_CLEARED");
  }
  std::string key = "Raid_BlockPlay_" + std::string(NameOf(reason));
  for (auto& one : levelBounds) {
    if (one.reason == reason) return L(key, map.*one.bound);
  }
  return L(key);
}

int64_t GetTicketCount(int ticketID) { return GetItemCount(*MyPlayer::Get()->GetOrCreateItem(ticketID)); }

bool HasTicketsFor(const ResourceMap& map, const ResourceItem& ticket) {
  return GetTicketCount(ticket.id) >= std::max<int>(map.requiredTicketCnt, 1);
}

DateTime GetNextTicketReset(const ResourceItem& ticket, DateTime now) {
  if (ticket.ContainsTag(Tag::RESET_AT_MONDAY)) return DateManager::StartOfWeek(now) + std::chrono::weeks(1);
  return std::chrono::floor<std::chrono::days>(now) + std::chrono::days(1);
}

int GetTicketLimitLeft(const ResourceItem& ticket) {
  const int bought = CountedIn(Period::DAY, *MyPlayer::Get(), ItemIDs::DAILY_BUY_LIMIT_0 + ticket.id);
  return std::max(ticket.dailyLimit - bought, 0);
}
