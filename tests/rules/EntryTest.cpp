#include "rules/Entry.h"

#include "Someone.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceMap.h"

namespace {

TEST(Entry, AsksForGoalsThenThePriceThenLevels) {
  const struct {
    const char* map;
    bool hasAchieved, mayPay;
    std::string reason;  // "" when it is open
    std::vector<int64_t> numbers;
  } cases[] = {
      {"Type='RAID_GOD' Level='20' AchievementIDs='7'", false, false, "Refusal_MapLocked", {}},
      {"Type='RAID_GOD' Level='20' AchievementIDs='7'", true, false, "Raid_BlockPlay_NOT_ENOUGH_TICKET", {}},
      {"Type='RAID_GOD' Level='20' AchievementIDs='7'", true, true, "Raid_BlockPlay_NOT_ENOUGH_MIN_LEVEL", {20}},
      {"Type='RAID_GOD' Level='10' MaxLevel='11' WorldLevel='3'",
       true,
       true,
       "Raid_BlockPlay_NOT_ENOUGH_MIN_WORLD_LEVEL",
       {3}},
      {"Type='RAID_GOD' MaxLevel='10' WorldLevel='3'", true, true, "Raid_BlockPlay_NOT_ENOUGH_MAX_LEVEL", {10}},
      {"Type='RAID_GOD' WorldLevel='2' MaxRealmLevel='1'", true, true, "", {}},
      {"Type='DUNGEON' Level='20'", true, true, "", {}},
      {"Type='DUNGEON' AchievementIDs='7'", false, true, "Refusal_MapLocked", {}},
      {"Difficulty='Hard' AchievementIDs='7'", false, true, "Raid_BlockPlay_PREVIOUS_LEVEL_NOT_CLEARED", {}},
  };
  for (auto& [attributes, hasAchieved, mayPay, reason, numbers] : cases) {
    Someone me;
    me.player.mutable_public_()->set_level(10);
    me.player.mutable_public_()->set_world_level(2);
    if (hasAchieved) me.goals[7].set_state(ResourceAchievement::State::GOT_REWARD);
    auto map = Row<ResourceMap>(std::string("<Map ID='1' ") + attributes + "/>");
    const Verdict may = MayEnter(me, *map, mayPay);
    EXPECT_EQ(may.textKey, reason) << attributes;
    EXPECT_EQ(may.numbers, numbers) << attributes;
    EXPECT_EQ(bool(may), reason.empty()) << attributes;
  }
}

TEST(Entry, SomeMapsAskForPower) {
  for (auto [map, power, may] : {std::tuple("<Map BattlePower='50' Tags='LOCK_POWER'/>", 49, false),
                                 {"<Map BattlePower='50' Tags='LOCK_POWER'/>", 50, true},
                                 {"<Map BattlePower='50'/>", 1, true}})
    EXPECT_EQ(bool(HasPowerFor(float(power), *Row<ResourceMap>(map))), may) << map << power;
}

}  // namespace
