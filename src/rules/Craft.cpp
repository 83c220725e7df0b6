/*
 * Splits the cost of a craft between the units the player picked and the stacks. The constructor
 * walks the materials, moves matching units from `unused` to `taken`, and bills the rest in
 * `stacks`. The item pointers are borrowed and must outlive the result.
 */
#include "rules/Craft.h"

#include "net/messages/items.pb.h"
#include "rules/Items.h"

static bool ServesAs(const network::TItem& item, const MaterialItem& material) {
  const ResourceItem* row = GetData(item);
  if (!row) return false;
  // An item outside the family still serves if it is a piece whose parent is the material.
  if (row->id != material.id && row->materialParentID != material.id)
    return IsPiece(*row) && row->parentID == material.id && item.level() >= material.level;
  return !IsPiece(*row) || item.level() >= material.level;
}

CraftCosts::CraftCosts(const ResourceItem& recipe, int64_t times, std::vector<Units> picked)
    : unused(std::move(picked)) {
  std::vector<MaterialItem> materials = recipe.materialItems;
  // Otherwise a material of level 0 could use up a picked piece of level 5, and the material that
  // needs level 5 would find none.
  std::ranges::stable_sort(materials, std::greater(), &MaterialItem::level);
  for (const MaterialItem& material : materials) {
    int64_t needed = material.count * times;
    for (Units& units : unused) {
      const int64_t count = std::min(needed, units.count);
      // The count is tested first, which skips used-up units and materials already covered.
      if (count < 1 || !ServesAs(*units.item, material)) continue;
      taken.push_back({units.item, count});
      units.count -= count;
      needed -= count;
    }
    if (needed > 0) stacks.push_back({material.id, needed});
  }
  std::erase_if(unused, [](const Units& units) { return units.count < 1; });
}
