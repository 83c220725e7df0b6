/*
 * Makes one lookup for the wanted emblem and a second only when that has nothing to draw.
 */
#include "items/ClanEmblem.h"

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"

const ResourceItem* GetClanEmblem(int emblemID) {
  const ResourceItem* emblem = ResourceItem::Get(emblemID);
  return emblem && emblem->sprite.Get() ? emblem : ResourceItem::Get(ItemIDs::CLAN_EMBLEM_1);
}
