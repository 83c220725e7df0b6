#pragma once
// How recipes are listed and ordered. Whether one can be paid stands in items/CraftRules.h.
#include <map>

#include "data/ResourceItem.h"
#include "items/CraftRules.h"
#include "net/messages/Names.h"
#include "shell/items/ItemRules.h"

// --- The list

using Recipes = std::vector<const ResourceItem*>;

std::vector<Recipes> GetRecipeGroups(int chainID);  // those that are offered now
std::vector<Recipes> GetSubGroups(Recipes group);   // each in the order of its list

struct RecipeRow {
  const ResourceItem* recipe;
  int index;  // among the recipes; -1 for a member of the unfolded one
};
// A recipe tagged CRAFT_GROUP stands for others, which are listed below it while it is unfolded.
std::vector<RecipeRow> GetRecipeRows(const Recipes& recipes, int unfolded);

// --- Crafted weapons that the player has not accepted yet

ItemList GetItemsUnderReview();
const ResourceItem* CandidateOf(const network::TItem& underReview);  // null when the tables name none

// --- One order, with the pieces that the player has picked for it

bool IsPickedWeapon(const MaterialItem& material);
bool IsPickedPiece(const MaterialItem& material);

class CraftOrder {
 public:
  static constexpr int REGISTER_INHERIT_OPTION = -1;  // as a row

  explicit CraftOrder(const ResourceItem& recipe);

  const ResourceItem& recipe;
  const ResourceItem* result = nullptr;
  std::vector<MaterialItem> rows;                         // pieces first, a row for each
  std::optional<MaterialItem> inherit;                    // the piece that hands its options on; it has no row
  std::map<int, std::vector<int64_t>> registeredItemIDs;  // by row

  int Count() const { return craftCount; }
  void SetCount(int count);  // weapons that are too many then are put back
  void ForgetUsedUp();       // what the player has no longer
  int64_t Required(int row) const;
  int64_t Registered(int row) const;
  std::vector<int64_t> AllRegistered() const;

  bool Inherits() const;
  BlockCraftReason Check() const;
  network::CreateItem ToRequest() const;

 private:
  int craftCount = 1;
};
