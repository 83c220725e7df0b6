/*
 * Decides whether a recipe can be paid for and how many crafts the player's holdings allow.
 * CraftAvailable asks HasMaterials first and looks at the price only after that, while
 * GetMaxCraftCount divides each holding by its cost and keeps the smallest result. Both read the
 * bag and the balances from MyPlayer; pieces that are "taken" are struck only from a list local to
 * the check.
 */
#include "items/CraftRules.h"

#include <climits>
#include <map>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"

namespace {

constexpr int anyWeapon = ItemIDs::CRAFT_DUMMY_TRANSCENDENCE_SHURIKEN;

bool IsSinglePiece(const MaterialItem& material) {
  const ResourceItem* data = ResourceItem::Get(material.id);
  return data && data->ContainsTag(Tag::UNSTACKABLE_ITEM);
}

// The pieces in the equipment bag that are of the material's kind and have its level.
int64_t CountPieces(const MaterialItem& material) {
  return std::ranges::count_if(MyPlayer::Get()->GetItemsByInventory(InventoryType::EQUIPMENT), [&](auto& slot) {
    const ResourceItem* data = GetData(*slot.second);
    // Pieces above the asked level count as well.
    return data && data->parentID == material.id && slot.second->level() >= material.level;
  });
}

// Levels of the pieces in the equipment bag that no material has taken yet, the highest first; by the material's kind
using Pieces = std::map<int, std::vector<int>>;

std::vector<int> LevelsOfPieces(int parentID) {
  std::vector<int> levels;
  for (auto& [slot, piece] : MyPlayer::Get()->GetItemsByInventory(InventoryType::EQUIPMENT)) {
    const ResourceItem* data = GetData(*piece);
    if (data && data->parentID == parentID) levels.push_back(piece->level());
  }
  std::ranges::sort(levels, std::greater());
  return levels;
}

// Uses up the highest levels first, so the strictest material must ask first. With levels 5, 3, 1,
// one piece of level 3 takes the 5, and two of level 1 then take the 3 and the 1. In the other
// order the two would take 5 and 3, and the remaining 1 would fail.
bool TakePieces(Pieces& pieces, const MaterialItem& material, int64_t count) {
  // Filled once for each kind, so that a second material of that kind sees only what the first one
  // left.
  if (!pieces.contains(material.id)) pieces[material.id] = LevelsOfPieces(material.id);
  std::vector<int>& levels = pieces[material.id];
  // A count of 0 would make the index below wrap around.
  if (count < 1) return true;
  // The levels fall, so the last piece to be taken is the lowest, and testing it covers the
  // others.
  if (std::ssize(levels) < count || levels[size_t(count) - 1] < material.level) return false;
  levels.erase(levels.begin(), levels.begin() + count);
  return true;
}

int64_t CountRaisedWeapons() {
  int64_t count = 0;
  for (const ItemPtr& weapon : MyPlayer::Get()->GetItemsByType(ItemType::WEAPON)) {
    if (GetData(*weapon)->materialParentID == anyWeapon && weapon->level() > 1) count += weapon->count();
  }
  return count;
}

bool HasMaterials(const ResourceItem& recipe, int64_t craftCount, int64_t registered) {
  const bool isPicked =
      recipe.ContainsTag(Tag::CRAFT_SKIN) || recipe.ContainsTag(Tag::CRAFT_ORB) || recipe.ContainsTag(Tag::CRAFT_SEAL);
  std::vector<MaterialItem> materials = recipe.materialItems;
  // Gives TakePieces the falling order it relies on; a copy is sorted because the recipe is shared
  // and const.
  std::ranges::stable_sort(materials, std::greater(), &MaterialItem::level);
  Pieces pieces;
  return std::ranges::all_of(materials, [&](const MaterialItem& material) {
    const int64_t need = craftCount * material.count;
    const bool isWeapon = material.id == anyWeapon;
    // The whole `||` is the condition of `?`. Weapons and single pieces go by the picked number
    // once it is 0 or more, other materials by the recipe's tags.
    if (isWeapon || IsSinglePiece(material) ? registered >= 0 : isPicked) return registered >= need;
    if (isWeapon) return CountRaisedWeapons() >= need;
    if (IsSinglePiece(material)) return TakePieces(pieces, material, need);
    return MyPlayer::Get()->GetItemCount(material.id) >= need;
  });
}

}  // namespace

BlockCraftReason CraftAvailable(const ResourceItem* recipe, int64_t craftCount, int64_t registeredMaterialCount) {
  using enum BlockCraftReason;
  if (!recipe) return NULL_ITEM;
  if (!HasMaterials(*recipe, craftCount, registeredMaterialCount)) return NOT_ENOUGH_MATERIAL;
  const MyPlayer& me = *MyPlayer::Get();
  // Widened before multiplying, since a price times a 64-bit count may not fit in 64 bits.
  const __int128 rubies = __int128(recipe->cashPrice) * craftCount, coins = __int128(recipe->price) * craftCount;
  if (rubies > 0) return me.CashMoney() < rubies ? NOT_ENOUGH_CASH : NONE;
  return coins > 0 && me.GameMoney() < coins ? NOT_ENOUGH_GAME_MONEY : NONE;
}

// With 17 of a material at 5 each and 1000 coins at 400 each, the limits are 3 and 2, so the
// result is 2. A cost of 0 sets no limit, which also avoids dividing by it. Starting from INT_MAX
// keeps the final cast in range.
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
