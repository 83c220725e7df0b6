/*
 * Gives a prepared veteran tickets for each CHAOS map with a positive mode, unless the account
 * already holds that map's ticket.
 */
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "rules/Best.h"
#include "server/Prepared.h"
#include "server/model/Items.h"

constexpr int abyssRuns = 5;

const Prepared veteran("veteran", [](Account& account) {
  for (const ResourceMap* map : ResourceManager::Get().GetMapsByType(MapType::CHAOS)) {
    if (map->mode > 0 && CountOf(account, map->ticket) == 0) Give(account, map->ticket, TicketsToSkip(*map, abyssRuns));
  }
});
