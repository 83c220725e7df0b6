/*
 * Answers questions about an owned item by joining its network message with the table entry that
 * its data_id names. GetData does that lookup, and its callers deal with a null entry themselves:
 * counts and levels then come from the message alone. A maxLevel of INT_MAX in the table means
 * that the item's own cap decides.
 */
#include "data/ItemRecords.h"

#include <algorithm>

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"

namespace {

// Of items whose kind has no highest level, each has its own.
int OwnMaxLevel(const network::TItem& item) { return item.has_option() ? item.option().max_level() : 1; }

}  // namespace

const ResourceItem* GetData(const network::TItem& item) { return ResourceItem::Get(item.data_id()); }

int64_t GetItemCount(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  int64_t more = data && data->type == ItemType::TICKET ? item.param3() : 0;
  return std::max<int64_t>(item.count(), item.int64_count()) + more;
}

int GetMaxLevel(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  int own = OwnMaxLevel(item);
  // A table cap of 50 and an own one of 60 give 60.
  return data && data->maxLevel < INT_MAX ? std::max(data->maxLevel, own) : own;
}

bool IsDefaultMaxLevel(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  // An own cap above the table's is ignored: with 50 in the table, level 55 of 60 is still true.
  return data && item.level() >= (data->maxLevel < INT_MAX ? data->maxLevel : OwnMaxLevel(item));
}

int GetOptionLevel(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  return data && data->ContainsTag(Tag::FORCE_LEVEL_STATS) ? item.level() : item.option().main_option_level();
}

int GetMainOptionMaxLevel(const ResourceItem& item) {
  auto& chances = item.mainOptionLevelUpProbPercent;
  // The chance at L is for the step to L + 1, so chances of 100, 50, 0 end at 3.
  int level = 1;
  while (level <= chances.Count() && chances.Get(level) > 0) level++;
  return level;
}

std::vector<int64_t> GetRegisteredIDs(const network::TItem& item) {
  std::vector<int64_t> ids;
  for (auto& orb : item.option().orbs()) {
    if (orb.data_id() > 0) ids.push_back(orb.id());
  }
  for (auto& tama : item.option().tamas()) {
    if (tama.id() > 0) ids.push_back(tama.id());
  }
  return ids;
}

const AddItemGroup* GetDecomposeAddItemGroup(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  if (!data) return nullptr;
  bool isTama = data->ContainsTag(Tag::TAMA) && item.has_option();
  int level = isTama ? item.option().main_option_level() : item.level();
  // A group of level 0 fits every item, and the first fit wins, so it hides those after it.
  auto fits = [&](const AddItemGroup& group) { return group.level == 0 || group.level == level; };
  auto found = std::ranges::find_if(data->decomposeAddItemGroups, fits);
  return found == data->decomposeAddItemGroups.end() ? nullptr : &*found;
}
