#include "features/progression/idle/IdleRules.h"

#include "../../shell/ShellTest.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "rules/Resting.h"

namespace {

struct IdleRulesTest : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(
        <Item ID="-1"/> <Item ID="-11"/> <Item ID="-12"/> <Item ID="-13"/> <Item ID="1"/>
        <Item ID="10">
          <AddItem ID="-11" Count="2"/> <AddItem ID="-1" Count="500"/> <AddItem ID="404"/>
          <AddItem ID="1" Count="10" ProbPercent="270"/> <AddItem ID="-13" ProbPercent="30"/>
        </Item>
        <Item ID="11"> <AddItem ID="1" Count="10"/> <AddItem ID="1" Count="4" ProbPercent="25"/> </Item>
        <Item ID="20" Tags="BONUS_AFK_REWARD" BonusPercent="25"/> <Item ID="21" Tags="BONUS_AFK_REWARD" BonusPercent="50"/>
        <Item ID="22" Tags="BONUS_CONQUER_MINUTES" Minutes="120"/> <Item ID="23" Tags="BONUS_CONQUER_MINUTES" Minutes="60"/>)"},
                {"GameData", R"(<IntArray Key="ConquerMinutes">10,480</IntArray>)"}});
  }
};

TEST_F(IdleRulesTest, ForetellsWholeAmountsAndFoldsHundredMillions) {
  const struct {
    int dataID;
    double amount;
  } expected[] = {{ItemIDs::COIN, 300'000'750}, {1, 30}, {ItemIDs::EXP, 0}};
  const ExpectedRewards rewards = ExpectAfkRewards(ResourceItem::Get(10)->addItems, 150);
  ASSERT_EQ(rewards.size(), std::size(expected));
  for (size_t i = 0; i < rewards.size(); i++) {
    EXPECT_EQ(rewards[i].item->id, expected[i].dataID);
    EXPECT_EQ(rewards[i].amount, expected[i].amount);
    EXPECT_FALSE(rewards[i].isByChance);
  }
}

TEST_F(IdleRulesTest, BonusesCountUntilTheyEnd) {
  network::LoginResult login;
  for (int bonus : {20, 21, 22, 23}) {
    network::TItem& own = *login.mutable_player()->mutable_private_bag()->add_items() = Item(bonus, bonus);
    own.set_until_at(uint32_t(worldClock.ServerTime()) + (bonus % 2 == 0 ? 60 : -60));
  }
  Login(login);
  EXPECT_EQ(GetAfkEfficiency(*MyPlayer::Get()), 125);
  EXPECT_EQ(WayChest::Of(*MyPlayer::Get(), worldClock.ServerTime()).most, 480 + 120);
}

TEST_F(IdleRulesTest, OneUnlikelyLineMakesAnAmountUncertain) {
  EXPECT_TRUE(ExpectAfkRewards(ResourceItem::Get(11)->addItems, 100)[0].isByChance);
  EXPECT_EQ(ExpectOfflineRewards(ResourceItem::Get(11)->addItems, 10)[0].amount, 100 + 8);
}

}  // namespace
