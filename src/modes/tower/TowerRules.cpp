/*
 * Works out the player's present tower keys and highest cleared floor, both from the player's item
 * for the tower's ticket.
 */
#include "modes/tower/TowerRules.h"

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Maps.h"
#include "shell/player/MyPlayer.h"

TowerKeys GetTowerKeys(const ResourceMap& tower) {
  const ResourceItem* key = ResourceItem::Get(tower.ticket);
  if (!key) return {};
  const ItemPtr& own = MyPlayer::Get()->GetOrCreateItem(key->id);
  const int64_t held = int64_t(own->count()) + ExtraTickets(*own),
                passed = int64_t(worldClock.ServerOffsetTime()) - RenewedAt(*own);
  const int limit = key->regenMaxCount + TowerBonusOf(*MyPlayer::Get()).keys;
  // With a regenPeriod of 600 and 1450 seconds passed, 1450 % 600 is 250, leaving 350 to the next
  // key. A period of 0 skips the division.
  return {.count = Saturate<int>(held + GetRegenerated(*key, passed, held, limit)),
          .limit = limit,
          .secondsToNext = key->regenPeriod > 0 ? int(key->regenPeriod - passed % key->regenPeriod) : 0};
}

int GetHighestFloor(const ResourceMap& tower) { return FloorsClimbed(*MyPlayer::Get()->GetOrCreateItem(tower.ticket)); }
