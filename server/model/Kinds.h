#pragma once
// Rules by kind. A request that many subjects share has one handler, which looks for the rule of the row that it is
// about. A subject lists its own at the end of its file; the argument of each function says what it is a rule for.
//
//   void Plant(Using& use) { ... }
//   void Summon(Buying& purchase) { ... }
//   const RulesByKind rules{{ItemType::FARM, Plant}, {Tag::SPAWN_PET, Summon}, {IsEquipment, Lock, {2, 3}}};
//
// A kind is an id, a tag, a type or a test, and of several that fit the first in this order counts. Numbers behind the
// function narrow it to requests with such a `param1`. Two rules for the same stop the program.
// What there are rules for: Giving and NewItem here; Using, Buying, Crafting, Raising, Decomposing and Claiming in
// world/items/Requests.h.
#include <source_location>
#include <variant>
#include <vector>

#include "data/AchievementType.h"
#include "data/ItemType.h"
#include "data/Tag.h"
#include "server/model/Items.h"

struct ResourceBase;

// In place of keeping it: for what goes elsewhere than into the bag.
struct Giving {
  Account& me;
  const ResourceItem& row;
  const network::TItem& gift;
  int64_t count;
  Gifts& given;  // what the player is shown
};
void GiveByTable(Giving& giving);  // keeps `count` of it, as without a rule

// A new piece, or the first of a stack, after its options were rolled.
struct NewItem {
  Account& me;
  const ResourceItem& row;
  network::TItem& item;
};

using RowKind = std::variant<int, Tag, ItemType, AchievementType, bool (*)(const ResourceItem&)>;

struct KindKey {
  RowKind kind;
  std::vector<int> actions;
  std::source_location place;
};

// Which of them is the closest fit; -1 when none fits.
int FindKind(const std::vector<KindKey>& keys, const ResourceBase& row, int action);
void AddKind(std::vector<KindKey>& keys, KindKey key);

template <class Matter>
struct RulesFor {
  std::vector<KindKey> keys;
  std::vector<void (*)(Matter&)> rules;

  static RulesFor& Get() {
    static RulesFor all;
    return all;
  }
};

class RulesByKind {
 public:
  struct Rule {
    template <class Matter>
    Rule(RowKind kind, void (*rule)(Matter&), std::vector<int> actions = {},
         std::source_location place = std::source_location::current()) {
      AddKind(RulesFor<Matter>::Get().keys, {kind, std::move(actions), place});
      RulesFor<Matter>::Get().rules.push_back(rule);
    }
  };

  RulesByKind(std::initializer_list<Rule>) {}
};

// False when nobody has one.
template <class Matter>
bool FollowRule(Matter& matter, int action = 0) {
  auto& all = RulesFor<Matter>::Get();
  int found = FindKind(all.keys, matter.row, action);
  if (found >= 0) all.rules[size_t(found)](matter);
  return found >= 0;
}
