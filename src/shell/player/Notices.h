#pragma once
// Red dots: whether there is something for the player to do about a record of the game tables.
#include <algorithm>

struct ResourceBase;
struct ResourceItem;

// Of items, achievements and maps; all others never have one.
bool HasRelevanceNotice(const ResourceBase& record);
bool HasAnyNotice(const auto& records) {
  return std::ranges::any_of(records, [](auto* one) { return HasRelevanceNotice(*one); });
}
// The same for what wears the dots of others: nothing below the fourth of them counts.
bool HasRelevanceNoticeWithRecursiveCheck(const ResourceItem& item, int depth);
bool HasReceivableRewards(const ResourceItem& pass);
