#include "rules/Craft.h"

#include "core/ItemIDs.h"
#include "net/messages/items.pb.h"
#include "rules/Items.h"
#include "rules/Owner.h"

namespace {

bool ServesAs(const network::TItem& item, const MaterialItem& material) {
  const ResourceItem* row = GetData(item);
  if (!row) return false;
  if (row->id != material.id && row->materialParentID != material.id)
    return IsPiece(*row) && row->parentID == material.id && item.level() >= material.level;
  return !IsPiece(*row) || item.level() >= material.level;
}

// These take only what was picked.
bool TakesPicked(const ResourceItem& recipe) {
  return recipe.ContainsTag(Tag::CRAFT_SKIN) || recipe.ContainsTag(Tag::CRAFT_ORB) ||
         recipe.ContainsTag(Tag::CRAFT_SEAL);
}

bool HasMaterials(const Owner& owner, const ResourceItem& recipe, int64_t times, std::vector<Units> picked) {
  const Bill stacks = CraftCosts(recipe, times, std::move(picked)).stacks;
  return TakesPicked(recipe) ? stacks.empty() : bool(MayPay(owner, stacks));
}

}  // namespace

CraftCosts::CraftCosts(const ResourceItem& recipe, int64_t times, std::vector<Units> picked)
    : unused(std::move(picked)) {
  std::vector<MaterialItem> materials = recipe.materialItems;
  std::ranges::stable_sort(materials, std::greater(), &MaterialItem::level);
  for (const MaterialItem& material : materials) {
    int64_t needed = material.count * times;
    for (Units& units : unused) {
      const int64_t count = std::min(needed, units.count);
      if (count < 1 || !ServesAs(*units.item, material)) continue;
      taken.push_back({units.item, count});
      units.count -= count;
      needed -= count;
    }
    if (needed > 0) stacks.push_back({material.id, needed});
  }
  std::erase_if(unused, [](const Units& units) { return units.count < 1; });
}

BlockCraftReason WhyNotCraft(const Owner& owner, const ResourceItem* recipe, int64_t times, std::vector<Units> picked) {
  using enum BlockCraftReason;
  if (!recipe) return NULL_ITEM;
  if (!HasMaterials(owner, *recipe, times, std::move(picked))) return NOT_ENOUGH_MATERIAL;
  const __int128 rubies = __int128(recipe->cashPrice) * times, coins = __int128(recipe->price) * times;
  if (rubies > 0) return AmountOf(owner, ItemIDs::RUBY) < rubies ? NOT_ENOUGH_CASH : NONE;
  return coins > 0 && AmountOf(owner, ItemIDs::COIN) < coins ? NOT_ENOUGH_GAME_MONEY : NONE;
}
