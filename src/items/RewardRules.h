#pragma once
// Sums of rewards: what the tables promise, and what the player has received.
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

#include "data/AddItems.h"
#include "shell/items/ItemRules.h"

struct AmountRange {
  int64_t min = 0, max = 0;  // `min` counts only what is certain
  bool operator==(const AmountRange&) const = default;
};
using AmountRanges = std::vector<std::pair<int, AmountRange>>;  // by data id, in their first order
AmountRange& RangeOf(AmountRanges& sums, int dataID);           // a new one stands last
using AddItemTemplates = std::vector<ClientAddItemTemplate>;    // one for each item and chain

namespace Utility {

// --- What is promised
// By data id, of the featured lines or of all others. Hundred millions count as their plain currency.
//   for (auto [id, amount] : Utility::GetAddItems(map.addItems.Values(), false)) ...
AmountRanges GetAddItems(std::span<const AddItem> addItems, bool isFocus);
// Adds the lines of the group that hold for this player today.
void Combine(AddItemTemplates& templates, const AddItemGroup& group);

// --- What was received
// One entry for each item that stacks, where it first stood. What is empty, over or unknown is left out.
void Shrink(ItemList& items);
// Fit to be shown, as in rules/Items.h.
void UpdateAddItems(ItemList& items);

}  // namespace Utility
