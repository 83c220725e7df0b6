#include "rules/Craft.h"

#include "../data/Rows.h"
#include "Someone.h"

namespace {

constexpr int blade = 1, longBlade = 2, stone = 3;

struct Crafting : testing::Test {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(<Item ID="1" Tags="UNSTACKABLE_ITEM"/> <Item ID="2" Tags="UNSTACKABLE_ITEM" ParentID="1"/>
                             <Item ID="3"/>)"}});
  }
  static network::TItem Item(int dataID, int level = 1) {
    network::TItem item;
    item.set_data_id(dataID);
    item.set_level(level);
    return item;
  }
};

TEST_F(Crafting, TakesWhatWasPickedIfThatWillDoAndTheRestFromStacks) {
  const auto recipe =
      Row<ResourceItem>("<Item><MaterialItem ID='1' Level='2'/><MaterialItem ID='3' Count='4'/></Item>");
  const struct {
    network::TItem picked;
    int64_t count;
    size_t taken, unused;
    std::vector<int64_t> stacks;
  } cases[] = {{Item(blade, 1), 1, 0, 1, {2, 8}},     {Item(blade, 2), 1, 1, 0, {1, 8}},
               {Item(longBlade, 2), 1, 1, 0, {1, 8}}, {Item(longBlade, 1), 1, 0, 1, {2, 8}},
               {Item(stone), 5, 1, 0, {2, 3}},        {Item(stone), 9, 1, 1, {2}}};
  for (auto& [picked, count, taken, unused, stacks] : cases) {
    const CraftCosts costs(*recipe, 2, {{&picked, count}});
    std::vector<int64_t> counts;
    for (const Charge& charge : costs.stacks) counts.push_back(charge.count);
    EXPECT_EQ(std::tuple(costs.taken.size(), costs.unused.size(), counts), std::tuple(taken, unused, stacks))
        << picked.ShortDebugString();
  }
}

}  // namespace
