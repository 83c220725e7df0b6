#include "rules/Best.h"

#include "Someone.h"
#include "core/ItemIDs.h"
#include "data/ResourceMap.h"

namespace {

TEST(Best, SaysHowFarInTheUnitOfTheMapAndWhatASkipIsWorth) {
  const std::string party = "Type='RAID_GOD' MaxPlayers='4'", waves = "Type='RAID_GOD' MaxWave='3'",
                    abyss = "Type='CHAOS' MaxPlayers='4'", conquest = "Type='RANK_CONQUER' Tags='REWARD_BY_DAMAGE'";
  const struct {
    std::string map;
    int reached;
    const char* text;
    bool isWon, maySkip;
    std::vector<int> groups;  // of the rewards
  } cases[] = {
      {"Type='RAID_GOD'", 0, "NormalLevel", false, false, {}},
      {"Type='RAID_GOD'", 1, "NormalLevel", true, true, {1}},
      {party, 0, "RewardByDamage", false, false, {}},
      {party, 99, "RewardByDamage", false, true, {3}},
      {party, 100, "RewardByDamage", true, true, {100}},
      {waves, 2, "InfiniteLevel", false, true, {1}},
      {waves, 3, "InfiniteLevel", true, true, {3}},
      {abyss, 75, "RewardByDamage", false, true, {3, 1}},
      {abyss, 100, "RewardByDamage", true, true, {100, 3, 1}},
      {conquest, 100, "RewardByDamage", true, true, {100, 3, 1}},
  };
  for (auto& [attributes, reached, text, isWon, maySkip, groups] : cases) {
    SCOPED_TRACE(attributes + ": " + std::to_string(reached));
    std::string rewards;
    for (int id : {1, 3, 100})
      rewards += "<AddItemGroup ID='" + std::to_string(id) + "'><AddItem ID='5'/></AddItemGroup>";
    auto map = Row<ResourceMap>("<Map ID='7' " + attributes + ">" + rewards + "</Map>");
    Someone me;
    if (reached > 0) me.Own(ItemIDs::MAP_DAILY_PLAY_0 + 7).set_param1(reached);
    const Best best = BestOf(me, *map);
    EXPECT_EQ(best.isWon, isWon);
    EXPECT_EQ(TextOf(best, *map), std::string("Popup_RaidSkip_") + text);
    EXPECT_EQ(bool(MaySkip(me, *map)), maySkip);
    std::vector<int> earned;
    for (const AddItemGroup* group : RewardsOf(*map, reached)) earned.push_back(group->id);
    EXPECT_EQ(earned, groups);
  }
}

TEST(Best, IsNotSkippedWhereItIsKnownToHaveEarnedNothing) {
  const std::string party = "Type='RAID_GOD' MaxPlayers='4'", alone = "Type='RAID_GOD'";
  const std::string reward = "<AddItemGroup ID='50'><AddItem ID='5'/></AddItemGroup>";
  const struct {
    std::string attributes, rewards;
    int reached;
    bool maySkip;
  } cases[] = {{party, reward, 49, false}, {party, reward, 50, true}, {party, "", 49, true}, {alone, reward, 1, true}};
  for (auto& [attributes, rewards, reached, maySkip] : cases) {
    auto map = Row<ResourceMap>("<Map ID='7' " + attributes + ">" + rewards + "</Map>");
    Someone me;
    me.Own(ItemIDs::MAP_DAILY_PLAY_0 + 7).set_param1(reached);
    EXPECT_EQ(bool(MaySkip(me, *map)), maySkip) << attributes << rewards << reached;
  }
}

}  // namespace
