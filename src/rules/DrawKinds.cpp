/*
 * Keeps one fixed table of the kinds of draw and looks up in it by tag or by product. The pointers
 * that Of returns lead into this table, so they stay valid and can be compared. RatesAt and
 * EXPNeeded then follow the tags and ids of the entry to the rows.
 */
#include "rules/DrawKinds.h"

#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"

constexpr DrawKind kinds[] = {
    {Tag::SPAWN_SHURIKEN, Tag::SPAWN_SHURIKEN_INFO, ItemIDs::SPAWN_SHURIKEN, Tag::BONUS_SPAWN_EXP},
    {Tag::SPAWN_RELIC, Tag::SPAWN_RELIC_INFO, ItemIDs::SPAWN_RELIC, {}},
    {Tag::SPAWN_PET, Tag::SPAWN_PET_INFO, ItemIDs::SPAWN_PET, Tag::BONUS_SPAWN_PET_EXP},
    {Tag::SPAWN_SKIN, Tag::SPAWN_SKIN_INFO, 0, {}}};

const DrawKind* DrawKind::Of(Tag product) {
  auto found = std::ranges::find(kinds, product, &DrawKind::product);
  return found == std::end(kinds) ? nullptr : found;
}

const DrawKind* DrawKind::Of(const ResourceItem& product) {
  // A product with the tags of several kinds gets the first in table order.
  auto found = std::ranges::find_if(kinds, [&](const DrawKind& kind) { return product.ContainsTag(kind.product); });
  return found == std::end(kinds) ? nullptr : found;
}

const ResourceItem* DrawKind::RatesAt(int level) const {
  const ResourceItem* best = nullptr;
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByTag(rates)) {
    // The highest start that the level has reached wins: with rows from 1, 5 and 10, level 7 gets
    // the one from 5. Levels below 1 count as 1.
    if (row->clientMinLevel <= std::max(level, 1) && (!best || row->clientMinLevel > best->clientMinLevel)) best = row;
  }
  return best;
}

int DrawKind::EXPNeeded(int level) const {
  // These two kinds have their experience in GameData, the others in the row of their record.
  // Without such a row the answer is 0.
  if (product == Tag::SPAWN_SHURIKEN) return GameData::Get().GetSpawnEXP(level);
  if (product == Tag::SPAWN_RELIC) return GameData::Get().GetRelicSpawnEXP(level);
  const ResourceItem* row = ResourceItem::Get(recordID);
  return row ? row->requiredEXP.Get(level) : 0;
}
