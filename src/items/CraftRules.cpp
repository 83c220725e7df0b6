#include "items/CraftRules.h"

#include <climits>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "items/Materials.h"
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

int64_t CountRaisedWeapons(const MaterialItem& material) {
  int64_t count = 0;
  for (const ItemPtr& weapon : MyPlayer::Get()->GetItemsByType(ItemType::WEAPON)) {
    if (GetData(*weapon)->materialParentID == material.id && weapon->level() > 1) count += weapon->count();
  }
  return count;
}

bool HasMaterials(const ResourceItem& recipe, int64_t craftCount, int64_t registered) {
  bool takesPicked =
      recipe.ContainsTag(Tag::CRAFT_SKIN) || recipe.ContainsTag(Tag::CRAFT_ORB) || recipe.ContainsTag(Tag::CRAFT_SEAL);
  // Those that ask for the highest level take their pieces first.
  std::vector<MaterialItem> materials(recipe.materialItems.begin(), recipe.materialItems.end());
  std::ranges::stable_sort(materials, std::greater(), &MaterialItem::level);
  std::map<int, __int128> takenPieces;
  for (const MaterialItem& material : materials) {
    __int128 need = __int128(craftCount) * material.count, have = registered;
    if (material.id == ItemIDs::CRAFT_DUMMY_TRANSCENDENCE_SHURIKEN) {
      if (registered < 0) have = CountRaisedWeapons(material);
    } else if (IsSinglePiece(material)) {
      if (registered < 0) have = CountPieces(material) - takenPieces[material.id];
      takenPieces[material.id] += need;
    } else if (!takesPicked) {
      have = GetUsableCount(material.id);
    }
    if (have < need) return false;
  }
  return true;
}

}  // namespace

BlockCraftReason CraftAvailable(const ResourceItem* recipe, int64_t craftCount, int64_t registeredMaterialCount) {
  using enum BlockCraftReason;
  if (!recipe) return NULL_ITEM;
  if (!HasMaterials(*recipe, craftCount, registeredMaterialCount)) return NOT_ENOUGH_MATERIAL;
  __int128 cash = __int128(craftCount) * recipe->cashPrice, coins = __int128(craftCount) * recipe->price;
  if (cash > 0) return MyPlayer::Get()->CashMoney() < cash ? NOT_ENOUGH_CASH : NONE;
  return coins > 0 && MyPlayer::Get()->GameMoney() < coins ? NOT_ENOUGH_GAME_MONEY : NONE;
}

int GetMaxCraftCount(const ResourceItem& recipe) {
  int64_t most = INT_MAX;
  auto limit = [&](int64_t have, int64_t each) {
    if (each > 0) most = std::min(most, have / each);
  };
  for (const MaterialItem& material : recipe.materialItems) {
    limit(IsSinglePiece(material) ? CountPieces(material) : GetUsableCount(material.id), material.count);
  }
  limit(MyPlayer::Get()->CashMoney(), recipe.cashPrice);
  limit(MyPlayer::Get()->GameMoney(), recipe.price);
  return int(std::max<int64_t>(most, 1));
}
