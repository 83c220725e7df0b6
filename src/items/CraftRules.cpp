#include "items/CraftRules.h"

#include <climits>
#include <map>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"

namespace {

bool IsSinglePiece(const MaterialItem& material) {
  const ResourceItem* data = ResourceItem::Get(material.id);
  return data && data->ContainsTag(Tag::UNSTACKABLE_ITEM);
}

// The pieces in the equipment bag that are of the material's kind and have its level.
int64_t CountPieces(const MaterialItem& material) {
  return std::ranges::count_if(MyPlayer::Get()->GetItemsByInventory(InventoryType::EQUIPMENT), [&](auto& slot) {
    const ResourceItem* data = GetData(*slot.second);
    return data && data->parentID == material.id && slot.second->level() >= material.level;
  });
}

// Pieces of the equipment bag, the best first, and weapons that were raised.
std::vector<Units> GetPickable(const ResourceItem& recipe) {
  const MyPlayer& me = *MyPlayer::Get();
  std::vector<Units> units;
  if (std::ranges::any_of(recipe.materialItems, IsSinglePiece)) {
    for (auto& [slot, piece] : me.GetItemsByInventory(InventoryType::EQUIPMENT)) units.push_back({piece.get(), 1});
    std::ranges::stable_sort(units, std::greater(), [](const Units& one) { return one.item->level(); });
  }
  constexpr int anyWeapon = ItemIDs::CRAFT_DUMMY_TRANSCENDENCE_SHURIKEN;
  if (std::ranges::count(recipe.materialItems, anyWeapon, &MaterialItem::id) == 0) return units;
  for (const ItemPtr& weapon : me.GetItemsByType(ItemType::WEAPON)) {
    if (GetData(*weapon)->materialParentID == anyWeapon && weapon->level() > 1)
      units.push_back({weapon.get(), weapon->count()});
  }
  return units;
}

}  // namespace

BlockCraftReason CraftAvailable(const ResourceItem* recipe, int64_t craftCount) {
  return WhyNotCraft(*MyPlayer::Get(), recipe, craftCount, recipe ? GetPickable(*recipe) : std::vector<Units>());
}

BlockCraftReason CraftAvailable(const ResourceItem* recipe, int64_t craftCount, const std::vector<int64_t>& pickedIDs) {
  std::map<int64_t, int64_t> counts;
  for (int64_t id : pickedIDs) counts[id]++;
  std::vector<Units> picked;
  for (auto [id, count] : counts) {
    if (const ItemPtr& item = MyPlayer::Get()->GetItem(id)) picked.push_back({item.get(), count});
  }
  return WhyNotCraft(*MyPlayer::Get(), recipe, craftCount, std::move(picked));
}

int GetMaxCraftCount(const ResourceItem& recipe) {
  int64_t most = INT_MAX;
  auto limit = [&](int64_t have, int64_t each) {
    if (each > 0) most = std::min(most, have / each);
  };
  for (const MaterialItem& material : recipe.materialItems) {
    limit(IsSinglePiece(material) ? CountPieces(material) : MyPlayer::Get()->GetItemCount(material.id), material.count);
  }
  limit(MyPlayer::Get()->CashMoney(), recipe.cashPrice);
  limit(MyPlayer::Get()->GameMoney(), recipe.price);
  return int(std::max<int64_t>(most, 1));
}
