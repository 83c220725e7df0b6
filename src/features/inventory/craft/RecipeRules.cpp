/*
 * Sorts the craft recipes into lists for display and keeps the state of one craft order.
 * GetRecipeGroups filters and groups the recipes, GetSubGroups orders and splits one group, and
 * GetRecipeRows flattens a list into rows. A CraftOrder turns a recipe's materials into rows, to
 * which callers attach item ids in registeredItemIDs. Check should pass before ToRequest builds
 * the message, as an inheriting recipe needs its piece registered by then.
 */
#include "features/inventory/craft/RecipeRules.h"

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/records/Parameters.h"
#include "shell/player/MyPlayer.h"

// --- The list

static std::vector<Recipes> Split(const Recipes& recipes, auto key) {
  // The ordered map makes the lists come out by ascending key, while recipes within a list keep
  // the order they came in.
  std::map<int, Recipes> byKey;
  for (const ResourceItem* recipe : recipes) byKey[recipe->*key].push_back(recipe);
  auto lists = byKey | std::views::values;
  return {lists.begin(), lists.end()};
}

std::vector<Recipes> GetRecipeGroups(int chainID) {
  Recipes offered;
  for (const ResourceItem* recipe : ResourceManager::Get().GetItemsByTag(Tag::CRAFT)) {
    // A chain id below 1 means the recipe is offered on all chains.
    bool isForChain = recipe->chainID < 1 || recipe->chainID == chainID;
    if (recipe->visible && isForChain && Utility::CheckStartUntilAt(*recipe)) offered.push_back(recipe);
  }
  return Split(offered, &ResourceItem::group);
}

std::vector<Recipes> GetSubGroups(Recipes group) {
  std::ranges::stable_sort(group, {}, [](const ResourceItem* recipe) {
    // An explicit order is shifted far down to sort ahead of recipes that fall back on their id:
    // order 5 becomes -999,995.
    return recipe->order >= 1 ? recipe->order - 1'000'000 : int(recipe->id);
  });
  return Split(group, &ResourceItem::subGroup);
}

std::vector<RecipeRow> GetRecipeRows(const Recipes& recipes, int unfolded) {
  std::vector<RecipeRow> rows;
  for (int index = 0; const ResourceItem* recipe : recipes) {
    rows.push_back({recipe, index});
    // The index advances here for each recipe, folded or not. Members of the unfolded group get
    // -1, so for A and B with B unfolded the indexes run 0, 1, -1, -1.
    if (index++ != unfolded || !recipe->ContainsTag(Tag::CRAFT_GROUP)) continue;
    for (const AddItem& line : recipe->addItems.Values()) {
      if (const ResourceItem* member = ResourceItem::Get(line.id)) rows.push_back({member, -1});
    }
  }
  return rows;
}

// --- Under review

ItemList GetItemsUnderReview() {
  ItemList items = MyPlayer::Get()->GetItemsByTag(Tag::REROLL_GACHA);
  std::erase_if(items, [](const ItemPtr& item) { return item->count() < 1; });
  return items;
}

const ResourceItem* CandidateOf(const network::TItem& underReview) {
  const ResourceItem* kind = GetData(underReview);
  const AddItemGroup* group = kind ? kind->AddItemGroupsByID(CandidateID(underReview)) : nullptr;
  const AddItem* first = group ? group->addItems.GetSafe(0) : nullptr;
  return first ? ResourceItem::Get(first->id) : nullptr;
}

// --- One order

bool IsPickedWeapon(const MaterialItem& material) { return material.id == ItemIDs::CRAFT_DUMMY_TRANSCENDENCE_SHURIKEN; }

bool IsPickedPiece(const MaterialItem& material) {
  const ResourceItem* kind = ResourceItem::Get(material.id);
  // The weapon placeholder is excluded, so a material is never both a picked piece and a picked
  // weapon.
  return kind && kind->ContainsTag(Tag::UNSTACKABLE_ITEM) && !IsPickedWeapon(material);
}

CraftOrder::CraftOrder(const ResourceItem& recipe) : recipe(recipe) {
  constexpr int mostPieces = 100;
  if (const AddItem* first = recipe.addItems.GetSafe(0)) result = ResourceItem::Get(first->id);
  for (const MaterialItem& material : recipe.materialItems) {
    // A piece material with count 3 becomes three rows of one piece each, up to 100. Other
    // materials stay on one row that carries the full count.
    int count = IsPickedPiece(material) ? std::min(material.count, mostPieces) : 1;
    for (int i = 0; i < count; i++) rows.push_back(material);
  }
  // INT_MIN brings the pieces to the front, in recipe order, and the rest follow by id. The
  // inherited material is taken from the front below, so this sort has to come first.
  std::ranges::stable_sort(rows, {},
                           [](const MaterialItem& row) { return IsPickedPiece(row) ? INT_MIN : int(row.id); });
  if (!Inherits() || rows.empty()) return;
  inherit = rows.front();
  rows.erase(rows.begin());
}

void CraftOrder::SetCount(int count) {
  craftCount = std::max(count, 1);
  // Required already uses the new count, so craftCount is set first. At 3 per craft, going from 4
  // crafts to 2 keeps the first 6 of 12 ids; the minimum stops resize from padding a short list
  // with zeros.
  for (auto& [row, ids] : registeredItemIDs) ids.resize(size_t(std::min(Registered(row), Required(row))));
}

void CraftOrder::ForgetUsedUp() {
  // Shared by all rows, so copies are counted across the whole order. If an id is registered three
  // times and 2 are owned, the third is dropped.
  std::map<int64_t, int64_t> used;
  for (auto& [row, ids] : registeredItemIDs) {
    std::erase_if(ids, [&](int64_t id) {
      const ItemPtr& item = MyPlayer::Get()->GetItem(id);
      return !item || ++used[id] > GetItemCount(*item);
    });
  }
}

int64_t CraftOrder::Required(int row) const {
  // Needs one piece whatever the number of crafts; the other rows scale with it, and a negative
  // count is taken as zero.
  if (row == REGISTER_INHERIT_OPTION || IsPickedPiece(At(rows, row))) return 1;
  return std::max<int64_t>(At(rows, row).count, 0) * craftCount;
}

int64_t CraftOrder::Registered(int row) const { return std::ssize(FindOrNone(registeredItemIDs, row)); }

std::vector<int64_t> CraftOrder::AllRegistered() const {
  auto all = registeredItemIDs | std::views::values | std::views::join;
  return {all.begin(), all.end()};
}

bool CraftOrder::Inherits() const {
  return recipe.ContainsTag(Tag::INHERIT_OPTION) || recipe.ContainsTag(Tag::INHERIT_SPECIAL_OPTION);
}

BlockCraftReason CraftOrder::Check() const {
  // Tested separately because CraftAvailable is told just how many ids are registered, not which
  // row they belong to.
  if (Inherits() && Registered(REGISTER_INHERIT_OPTION) < 1) return BlockCraftReason::NOT_ENOUGH_MATERIAL;
  return CraftAvailable(&recipe, craftCount, std::ssize(AllRegistered()));
}

network::CreateItem CraftOrder::ToRequest() const {
  network::CreateItem request;
  request.set_item_data_id(recipe.id);
  request.set_cnt(craftCount);
  for (int64_t id : AllRegistered()) request.add_selected_item_ids(id);
  // The inherited piece is also among the selected ids above; this field says which of them passes
  // on its options.
  if (Inherits()) request.set_inherit_option_item_id(At(FindOrNone(registeredItemIDs, REGISTER_INHERIT_OPTION), 0));
  return request;
}
