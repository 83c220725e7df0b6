// How equipment, weapons and stats grow.
#include "../data/Rows.h"
#include "Someone.h"
#include "data/ResourceAchievement.h"
#include "rules/EquipmentGrowth.h"
#include "rules/Inheritance.h"
#include "rules/StatGrowth.h"

namespace {

// The level decides how many sub-options change: one at 2, 6, 10 and 14, all of them at 19, 24 and
// 29. Level 18 keeps the step of four yet gives NONE, and a row of type GEAR gives NONE even at 2.
TEST(EquipmentGrowth, ChangesSubOptionsAtItsLevels) {
  using enum SubOptionChange;
  // ELEMENT_WEAPON makes a difference at 19, where it gives ALL_AND_SPECIAL, but not at 24, where
  // it gives ALL like a plain row.
  const std::string plain = "<Item/>", ofFire = "<Item Tags='ELEMENT_WEAPON'/>", gear = "<Item Type='GEAR'/>";
  const struct {
    std::string row;
    int level;
    SubOptionChange change;
  } cases[] = {{plain, 1, NONE},  {plain, 2, ONE},   {plain, 6, ONE},  {plain, 10, ONE},
               {plain, 14, ONE},  {plain, 18, NONE}, {plain, 19, ALL}, {ofFire, 19, ALL_AND_SPECIAL},
               {ofFire, 24, ALL}, {plain, 29, ALL},  {gear, 2, NONE}};
  for (auto& [row, level, change] : cases)
    EXPECT_EQ(SubOptionWillModify(*Row<ResourceItem>(row), level), change) << row << level;
}

// The share is taken from the piece's own MaxDurability, so 25 percent of 200 is 50, and the fixed
// 7 comes on top for 57. A material that names neither mends nothing.
TEST(EquipmentGrowth, IsMendedByAFixedPartAndAShare) {
  const auto piece = Row<ResourceItem>("<Item MaxDurability='200'/>");
  for (auto [material, repaired] : {std::pair("<Item AddDurability='7'/>", 7),
                                    {"<Item AddDurabilityPercent='25'/>", 50},
                                    {"<Item AddDurability='7' AddDurabilityPercent='25'/>", 57},
                                    {"<Item/>", 0}})
    EXPECT_EQ(RepairPerUnit(*Row<ResourceItem>(material), *piece), repaired) << material;
}

// Grade must be equal and the target's Quality the same or one higher: 2 to 3 works, 2 to 4 and 3
// to 2 do not. Row 6 matches row 1 in both but lacks InheritOptionItemID, which is enough to
// refuse it. The source's level does not matter between 1 and 5.
TEST(Inheritance, GoesToTheSameGradeAndAtMostOneQualityUp) {
  const std::string rest = R"( Type="GEAR" InheritOptionItemID="9" )";
  LoadTables(
      {{"Items", R"(<Item ID="1" Grade="4" Quality="2")" + rest + R"(/> <Item ID="2" Grade="4" Quality="3")" + rest +
                     R"(/> <Item ID="3" Grade="4" Quality="4")" + rest + R"(/> <Item ID="4" Grade="5" Quality="2")" +
                     rest + R"(/> <Item ID="6" Grade="4" Quality="2" Type="GEAR"/>)"}});
  const struct {
    int from, level, to;
    bool works;
  } cases[] = {{1, 5, 1, true},  {1, 5, 2, true},  {1, 5, 3, false}, {2, 5, 1, false},
               {1, 5, 4, false}, {1, 5, 6, false}, {1, 1, 2, true}};
  for (auto [from, level, to, works] : cases) {
    network::TItem source, target;
    // Different ids make these two pieces even in the first case, where both are of row 1.
    source.set_id(1), source.set_data_id(from), source.set_level(level);
    target.set_id(2), target.set_data_id(to);
    EXPECT_EQ(CanHandDownTo(source, target), works) << from << " " << level << " " << to;
  }
}

// A parent counts once it has reached its MaxLevel of 3, and one such parent is enough unless
// AvailableParentStatCnt asks for more: levels 3 and 1 pass without it, 3 and 2 fail when it is 2.
// HasEnoughParents looks at parents alone, while IsLocked also weighs the player's level and the
// goal, so the two answers part in the cases with AvailableLevel='5' at level 4 and with goal 7.
TEST(StatGrowth, WaitsForParentsLevelAndGoal) {
  using State = ResourceAchievement::State;
  LoadTables({{"Items", R"(<Item ID="1" Type="STAT" MaxLevel="3"/> <Item ID="2" Type="STAT" MaxLevel="3"/>)"}});
  const struct {
    const char* stat;
    int level, first, second;  // of the player and of the two parents
    bool hasParents, isLocked;
  } cases[] = {{"", 1, 1, 1, true, false},
               {"AvailableLevel='5'", 4, 1, 1, true, true},
               {"AvailableLevel='5'", 5, 1, 1, true, false},
               {"ParentStats='1,2'", 9, 2, 1, false, true},
               {"ParentStats='1,2'", 9, 3, 1, true, true},
               {"ParentStats='1,2' AvailableParentStatCnt='2'", 9, 3, 2, false, true},
               {"ParentStats='1,2' AvailableParentStatCnt='2'", 9, 3, 3, true, false},
               {"AvailableAchievementID='7'", 9, 1, 1, true, true},
               {"AvailableAchievementID='8'", 9, 1, 1, true, false}};
  for (auto& [attributes, level, first, second, hasParents, isLocked] : cases) {
    // The standing asks for levels and goals through functions, so no player record is needed.
    // Goal 7 is still DOING and locks the stat; goal 8 has GOT_REWARD and opens it.
    const StatStanding standing{level, [&](int id) { return id == 1   ? first
                                                            : id == 2 ? second
                                                                      : 1; },
                                [](int id) { return id == 7 ? State::DOING : State::GOT_REWARD; }};
    auto stat = Row<ResourceItem>(std::string("<Item ID='3' MaxLevel='3' ") + attributes + "/>");
    EXPECT_EQ(standing.HasEnoughParents(*stat), hasParents) << attributes << first << second;
    EXPECT_EQ(standing.IsLocked(*stat), isLocked) << attributes << level;
  }
}

// A reset needs something to take back and nothing built upon it: a target above level 1, and stat
// 3 still at level 1. Stat 1 stays at 1 in each case, so one raised target is enough.
TEST(StatGrowth, TakesBackOnlyWhatNothingStandsOn) {
  auto reset = Row<ResourceItem>("<Item TargetItemID='1,2' ConditionItemID='3'/>");
  for (auto [target, next, may] : {std::tuple(1, 1, false), {2, 1, true}, {2, 2, false}}) {
    // No function for goals is given, since levels alone decide here.
    const StatStanding standing{9, [&](int id) { return id == 3 ? next : id == 2 ? target : 1; }, {}};
    EXPECT_EQ(standing.CanReset(*reset), may) << target << next;
  }
}

}  // namespace
