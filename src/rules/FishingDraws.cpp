/*
 * Reads the rod from the row of the fishing points by the player's level in them, which counts as
 * 1 when there is no record yet.
 */
#include "rules/FishingDraws.h"

#include "core/ItemIDs.h"
#include "net/messages/items.pb.h"

const ResourceItem* RodOf(const Owner& owner) {
  const ResourceItem* points = ResourceItem::Get(ItemIDs::FISH_POINT);
  const network::TItem* own = owner.ItemRecord(ItemIDs::FISH_POINT);
  return points ? ResourceItem::Get(points->eventItemID.Get(own ? std::max(own->level(), 1) : 1)) : nullptr;
}
