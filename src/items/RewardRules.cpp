/*
 * Adds up rewards, both the amounts that tables promise and the items received. GetAddItems and
 * Combine merge table lines into vectors that keep the order of first appearance. Shrink and
 * UpdateAddItems copy the items behind the pointers, work on the copies and then replace the
 * caller's list.
 */
#include "items/RewardRules.h"

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "rules/Items.h"
#include "shell/player/Conditions.h"
#include "shell/player/MyPlayer.h"

// The reference holds only until another new id is added, since the vector may then move its
// entries.
AmountRange& RangeOf(AmountRanges& sums, int dataID) {
  auto known = std::ranges::find(sums, dataID, &AmountRanges::value_type::first);
  return known != sums.end() ? known->second : sums.emplace_back(dataID, AmountRange()).second;
}

AmountRanges Utility::GetAddItems(std::span<const AddItem> addItems, bool isFocus) {
  AmountRanges sums;
  for (const AddItem& line : addItems) {
    if (line.focus != isFocus) continue;
    auto [dataID, factor] = ToPlainCurrency(line.id);
    // A count of 2 or more is a fixed amount and overrides the range. With factor 1, a count of 3
    // at 50 percent adds 0 to the minimum and 3 to the maximum.
    bool isFixed = line.count >= 2;
    int64_t min = line.probPercent < 100 ? 0 : factor * (isFixed ? line.count : line.minCount);
    int64_t max = factor * (isFixed ? line.count : line.maxCount);
    AmountRange& sum = RangeOf(sums, dataID);
    sum.min += min;
    // A maximum left at 0 follows the minimum, so a certain line with `minCount` 5 and `maxCount`
    // 0 adds 5 to both.
    sum.max += max == 0 ? min : max;
  }
  return sums;
}

void Utility::Combine(AddItemTemplates& templates, const AddItemGroup& group) {
  for (const AddItem& line : group.addItems.Values()) {
    if (!IsValidByLevel(line, MyPlayer::Get()) || !line.IsValid()) continue;
    auto isSame = [&](const ClientAddItemTemplate& one) { return one.id == line.id && one.chainID == line.chainID; };
    auto known = std::ranges::find_if(templates, isSame);
    // Inserting may move the vector's storage, so the iterator has to be replaced by the returned
    // one.
    if (known == templates.end()) known = templates.insert(known, {line.id, line.chainID});
    known->Combine(line);
  }
}

void Utility::Shrink(ItemList& items) {
  google::protobuf::RepeatedPtrField<network::TItem> valid;
  for (const ItemPtr& item : items) {
    if (GetData(*item) && IsValid(*item)) *valid.Add() = *item;
  }
  Gather(valid);
  items = ToPointers(valid);
}

void Utility::UpdateAddItems(ItemList& items) {
  std::vector<network::TItem> records;
  for (const ItemPtr& item : items) records.push_back(*item);
  UpdateAddItems(records);
  items = ToPointers(records);
}
