/*
 * Finds the map that an owner rests on and the times of the wayside chest, from the tables and the
 * owner's records.
 */
#include "rules/Resting.h"

#include <algorithm>
#include <cmath>

#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/base/Guard.h"
#include "net/messages/items.pb.h"
#include "rules/Bonuses.h"

const ResourceMap* GetRestMap(const Owner& owner) {
  const ResourceMap* top = nullptr;
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    // Only a strictly lower order is skipped, so among equals a later map wins.
    if (top && map->conquerOrder < top->conquerOrder) continue;
    if (HasAchieved(owner, map->conquerAchievementID)) top = map;
  }
  return top;
}

float GetAfkEfficiency(const Owner& owner) {
  return 100 + BonusOf(owner, Tag::BONUS_AFK_REWARD, &ResourceItem::bonusPercent);
}

WayChest WayChest::Of(const Owner& owner, double now) {
  constexpr int oneYear = 365 * 24 * 60;
  const std::vector<int>& minutes = GameData::Get().GetIntArray("ConquerMinutes");
  const int usual = minutes.size() > 1 ? std::min(minutes[1], oneYear) : oneYear;
  // Summed in 64 bits and cut to a year at the end, so many bonuses can't overflow. A bonus counts
  // only until its time runs out.
  int64_t most = usual;
  for (const ResourceItem* bonus : ResourceManager::Get().GetItemsByTag(Tag::BONUS_CONQUER_MINUTES)) {
    const network::TItem* own = owner.ItemRecord(bonus->id);
    if (own && own->until_at() > now) most += bonus->minutes;
  }
  return {minutes.empty() ? 0 : minutes[0], usual, int(std::min<int64_t>(most, oneYear))};
}

int WayChest::MinutesSince(double emptiedAt, double now) {
  // Seconds are rounded up, minutes down: 59.5 seconds make 1 minute, and so do 90.
  return emptiedAt > 0 ? Saturate<int>(std::ceil(now - emptiedAt)) / 60 : 0;
}
