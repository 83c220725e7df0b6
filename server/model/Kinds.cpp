/*
 * Finds the registered rule that fits a data row most closely. AddKind fills the keys while rule
 * lists are constructed; later FollowRule passes a row to FindKind and uses the returned index in
 * the parallel list of functions, so keys have to stay in the order they were added.
 */
#include "server/model/Kinds.h"

#include <fmt/format.h>

#include "data/ResourceAchievement.h"
#include "data/ResourceBase.h"
#include "data/ResourceItem.h"

namespace {

struct Fits {
  const ResourceBase& row;

  const ResourceItem* Item() const {
    return row.resourceType == ResourceType::ITEM ? static_cast<const ResourceItem*>(&row) : nullptr;
  }
  bool operator()(int id) const { return row.id == id; }
  bool operator()(Tag tag) const { return row.ContainsTag(tag); }
  bool operator()(ItemType type) const { return Item() && Item()->type == type; }
  bool operator()(AchievementType type) const {
    return row.resourceType == ResourceType::ACHIEVEMENT && static_cast<const ResourceAchievement&>(row).type == type;
  }
  bool operator()(bool (*test)(const ResourceItem&)) const { return Item() && test(*Item()); }
};

bool Overlap(const std::vector<int>& a, const std::vector<int>& b) {
  // Two empty lists share no element, yet they clash, hence the comparison first. An empty and a
  // filled list do not clash: the filled one is the narrower rule.
  return a == b || std::ranges::find_first_of(a, b) != a.end();
}

}  // namespace

int FindKind(const std::vector<KindKey>& keys, const ResourceBase& row, int action) {
  // Pairs compare the kind's place in RowKind first, then false before true. An id (0) beats a tag
  // (1) even if only the tag is narrowed by actions; within one kind the narrowed key wins. On a
  // tie the key added first stays.
  auto distance = [](const KindKey& key) { return std::pair(key.kind.index(), key.actions.empty()); };
  const KindKey* closest = nullptr;
  for (const KindKey& key : keys) {
    bool fits = (key.actions.empty() || std::ranges::count(key.actions, action)) && std::visit(Fits{row}, key.kind);
    if (fits && (!closest || distance(key) < distance(*closest))) closest = &key;
  }
  return closest ? int(closest - keys.data()) : -1;
}

void AddKind(std::vector<KindKey>& keys, KindKey key) {
  for (const KindKey& other : keys) {
    if (other.kind != key.kind || !Overlap(other.actions, key.actions)) continue;
    fmt::print(stderr, "Two rules for one kind: {}:{} and {}:{}\n", other.place.file_name(), other.place.line(),
               key.place.file_name(), key.place.line());
    std::_Exit(EXIT_FAILURE);
  }
  keys.push_back(std::move(key));
}
