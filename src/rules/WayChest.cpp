/*
 * Works out after how many minutes the wayside chest opens and is full, from a table and the
 * player's bonuses.
 */
#include "rules/WayChest.h"

#include <algorithm>

#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "rules/Owner.h"

WayChest WayChest::Of(const Owner& owner, double now) {
  constexpr int oneYear = 365 * 24 * 60;
  const std::vector<int>& minutes = GameData::Get().GetIntArray("ConquerMinutes");
  const int usual = minutes.size() > 1 ? std::min(minutes[1], oneYear) : oneYear;
  // Summed in 64 bits and cut to a year at the end: 600 usual minutes and a running bonus of 120
  // make 720.
  int64_t most = usual;
  for (const ResourceItem* bonus : ResourceManager::Get().GetItemsByTag(Tag::BONUS_CONQUER_MINUTES)) {
    const network::TItem* own = owner.ItemRecord(bonus->id);
    // A bonus that has run out adds nothing, though its record may remain.
    if (own && own->until_at() > now) most += bonus->minutes;
  }
  return {minutes.empty() ? 0 : minutes[0], usual, int(std::min<int64_t>(most, oneYear))};
}
