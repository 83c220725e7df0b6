// What stalls, draws and patrons cost and give, by a few rows.
#include <sqlite3.h>

#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "net/AchIDs.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/social.pb.h"
#include "rules/Passes.h"
#include "server/Calendar.h"
#include "server/accounts.pb.h"
#include "server/model/Goals.h"
#include "server/model/Variables.h"
#include "server/model/model.pb.h"

using namespace network;
using ItemIDs::COIN, ItemIDs::RUBY;

namespace {

struct Sales : WorldFixture {
  int Buy(int id) { return Ask<BuyCashItem>("item_id: {}", id).status(); }
};

constexpr int ink = 2, oil = 3;

TEST_F(Sales, AStallSellsSoMuchForItsOwnPriceAndNothingTwice) {
  StartWith(R"(<Item ID="2" Price="1" CashPrice="1"/> <Item ID="3"/> <Item ID="120000"/>
    <Item ID="120001"> <AddItem ID="2" Count="5" CashPrice="30" Group="1" Weight="1"/> </Item>
    <Item ID="120002"> <AddItem ID="2" Group="1" Weight="999"/> <AddItem ID="3" Count="7" Price="200" Group="1" Weight="1"/> </Item>)");
  for (int slot : {ItemIDs::RANDOM_SHOP_1, ItemIDs::RANDOM_SHOP_1 + 1}) EXPECT_EQ(Buy(slot), StatusCode::SUCCESS);
  EXPECT_EQ(std::tuple(Count(ink), Count(RUBY), Count(oil), Count(COIN)), std::tuple(5, 100 - 30, 7, 1000 - 200));

  EXPECT_EQ(Buy(ItemIDs::RANDOM_SHOP_1), StatusCode::NOT_TODAY_ANYMORE);
  EXPECT_EQ(Buy(ItemIDs::RANDOM_SHOP), StatusCode::SUCCESS) << "it is restocked once a day";
  EXPECT_EQ(Buy(ItemIDs::RANDOM_SHOP), StatusCode::NOT_TODAY_ANYMORE);
  EXPECT_EQ(Buy(ItemIDs::RANDOM_SHOP_1), StatusCode::SUCCESS);
}

TEST_F(Sales, WhatNamesNoPriceIsNotForSaleAndWhatCostsNothingIs) {
  StartWith(R"(<Item ID="2" Buyable="true"/> <Item ID="3" Buyable="true" CashPrice="0"/>)");
  EXPECT_EQ(std::pair(Buy(ink), Buy(oil)), std::pair(int(StatusCode::NOT_BUYABLE), int(StatusCode::SUCCESS)));
}

TEST_F(Sales, WhatOnlyHelpsAClanIsForItsMembers) {
  StartWith(R"(<Item ID="2" Type="BONUS" Tags="CLAN"/>
               <Item ID="3" Buyable="true" CashPrice="5"> <AddItem ID="2"/> </Item>)");
  EXPECT_EQ(std::pair(Buy(oil), Count(RUBY)), std::pair(int(StatusCode::NOT_JOINED_CLAN), int64_t(100)));
  Me().Player().mutable_public_()->set_clan_id(7);
  EXPECT_EQ(Buy(oil), StatusCode::SUCCESS);
}

TEST_F(Sales, APurchaseCountsAsOneHoweverItIsPaid) {
  StartWith(R"(<Item ID="2" Type="MATERIAL" Buyable="true" Price="5"/>
               <Item ID="3" Type="RECIPE" Buyable="true"> <MaterialItem ID="2"/> <AddItem ID="2"/> </Item>
               <Item ID="4" Buyable="true" Tags="AD_SHOP" MaxCount="2"> <AddItem ID="2"/> </Item>)",
            R"(<Achievement ID="1" Tags="ACH_BUY_CASH_ITEM" CompleteParam1="9"/>)");
  Buy(ink);
  Ask<CreateItem>("item_data_id: {}", oil);
  const auto edge = EnterTown();
  edge->Send(Make<UseEdgeCashItem>("data_id: 4"));  // for an advert
  edge->Next([](auto&) { return false; }, 0.1);
  EXPECT_EQ(std::pair(Count(ink), AchievementOf(Me(), 1).param1()), std::pair(int64_t(2), 3));
}

TEST_F(Sales, EachDayHasItsPackage) {
  StartWith(R"(<Item ID="2"/> <Item ID="3"/>
    <Item ID="100100"> <AddItem ID="10"/> <AddItem ID="11"/> </Item>
    <Item ID="10" Buyable="true" Price="5"> <AddItem ID="2"/> </Item>
    <Item ID="11" Buyable="true" Price="5"> <AddItem ID="3"/> </Item>)");
  for (int days : {0, 1}) {
    StopClock(wednesday + days * day);
    Restart();
    EXPECT_EQ(Buy(ItemIDs::DAILY_PACKAGE), StatusCode::SUCCESS);
  }
  EXPECT_EQ(std::tuple(Count(ink), Count(oil), Count(COIN)), std::tuple(1, 1, 990));
}

TEST_F(Sales, DrawsGrowBetterWithTheirLevelAndLuckierWithinAWeek) {
  constexpr int tenPets = 30, plainPet = 31, finePet = 32, charm = 33;
  StartWith(R"(<Item ID="31"/> <Item ID="32"/> <Item ID="33" Tags="BONUS_SPAWN_PET_EXP" BonusPercent="50"/>
    <Item ID="30" Tags="SPAWN_PET" Buyable="true" Exp="10" CashPrice="5"/> <Item ID="102000" RequiredEXP="10,40" Param1="0,1"/>
    <Item ID="34" Tags="SPAWN_PET_INFO" ClientMinLevel="1"> <AddItem ID="31"/> </Item>
    <Item ID="35" Tags="SPAWN_PET_INFO" ClientMinLevel="2"> <AddItem ID="36" Count="2"/> </Item>
    <Item ID="36" Type="GACHA"> <AddItem ID="32"/> </Item>)");
  const struct {
    int days, plain, fine, level, exp;
  } draws[] = {{0, 10, 0, 2, 0}, {0, 10, 20, 2, 15}, {0, 10, 60, 2, 30}, {7, 10, 80, 3, 5}};
  for (auto [days, plain, fine, level, exp] : draws) {
    StopClock(wednesday + days * day);
    Buy(tenPets);
    EXPECT_EQ(std::pair(Count(plainPet), Count(finePet)), std::pair(int64_t(plain), int64_t(fine)));
    EXPECT_EQ(std::pair(RecordOf(Me(), ItemIDs::SPAWN_PET).level(), RecordOf(Me(), ItemIDs::SPAWN_PET).exp()),
              std::pair(level, exp));
    if (Count(charm) == 0) Give(Me(), charm);
  }
}

TEST_F(Sales, ABonusTicketTeachesMoreAndSingleDrawsMakeNoStreak) {
  constexpr int oneWeapon = 30, sling = 31, slip = 37;
  StartWithTables({{"Items", R"(<Item ID="31"/> <Item ID="160100" Type="TICKET"/> <Item ID="101000" Param1="0,1"/>
    <Item ID="30" Tags="SPAWN_SHURIKEN" Buyable="true" Exp="1" BonusEXP="3" CashPrice="1"/>
    <Item ID="34" Tags="SPAWN_SHURIKEN_INFO"> <AddItem ID="31"/> </Item> <Item ID="37"/>
    <Item ID="38" Tags="SPAWN_SHURIKEN,AD_SHOP" Buyable="true" Exp="1" BonusEXP="3"/>
    <Item ID="35" Tags="SPAWN_SHURIKEN" Exp="1" RecipeID="36"/>
    <Item ID="36" Type="RECIPE" TargetItemID="35"> <MaterialItem ID="37"/> </Item>)"},
                   {"GameData", R"(<IntArray Key="SpawnEXPs">4,9</IntArray>)"}});
  Give(Me(), ItemIDs::SPAWN_SHURIKEN_BONUS_TICKET);
  for (int i = 0; i < 3; i++) Buy(oneWeapon);
  const TItem& record = RecordOf(Me(), ItemIDs::SPAWN_SHURIKEN);
  EXPECT_EQ(std::tuple(record.level(), record.exp(), Count(sling)), std::tuple(2, 1, 3));
  EXPECT_EQ(Count(ItemIDs::SPAWN_SHURIKEN_BONUS_TICKET), 0);

  Give(Me(), slip, 3);
  Ask<CreateItem>("item_data_id: 36 cnt: 3");
  EXPECT_EQ(std::tuple(record.level(), record.exp(), Count(sling), Count(slip)), std::tuple(2, 4, 6, 0));

  constexpr int forAnAdvert = 38;
  Give(Me(), ItemIDs::SPAWN_SHURIKEN_BONUS_TICKET);
  Buy(forAnAdvert);
  EXPECT_EQ(std::pair(Count(sling), Count(ItemIDs::SPAWN_SHURIKEN_BONUS_TICKET)), std::pair(int64_t(7), int64_t(1)));
}

TEST_F(Sales, DrawsCountCardByCardTowardsTheirGoals) {
  constexpr int tenSkins = 30, tenWeapons = 31, exactly = 1, oneMore = 2;
  StartWith(R"(<Item ID="2"/> <Item ID="101000"/>
    <Item ID="30" Tags="SPAWN_SKIN" Buyable="true" Exp="10" CashPrice="1"/>
    <Item ID="31" Tags="SPAWN_SHURIKEN" Buyable="true" Exp="10" CashPrice="1"/>
    <Item ID="32" Tags="SPAWN_SKIN_INFO"> <AddItem ID="2"/> </Item>
    <Item ID="33" Tags="SPAWN_SHURIKEN_INFO"> <AddItem ID="2"/> </Item>)",
            R"(<Achievement ID="660001" CompleteParam1="90"/>
    <Achievement ID="1" Tags="ACH_SPAWN_LEVEL_EXP" Param1="10000010"/>
    <Achievement ID="2" Tags="ACH_SPAWN_LEVEL_EXP" Param1="10000011"/>)");
  for (int product : {tenSkins, tenWeapons}) Buy(product);
  EXPECT_EQ(AchievementOf(Me(), AchIDs::SKIN_SPAWN_CONFIRMED).param1(), 10);
  EXPECT_EQ(StateOfGoal(Me(), exactly), GoalState::COMPLETED);
  EXPECT_EQ(StateOfGoal(Me(), oneMore), GoalState::DOING);
}

TEST_F(Sales, PatronsGetTheGiftOfEachLevelAndADailyOne) {
  constexpr int package = 40;
  StartWith(R"(<Item ID="-22" MaxLevel="3" RequiredEXP="10,20" ResetRewardItemID="2,3,4">
      <AddItemGroup ID="1" Level="2"> <AddItem ID="5" Count="7"/> </AddItemGroup>
      <AddItemGroup ID="2" Level="3"> <AddItem ID="6"/> </AddItemGroup> </Item>
    <Item ID="40" Tags="DAILY_REWARDS_PACKAGE"> <AddItemGroup ID="1"> <AddItem ID="7"/> </AddItemGroup> </Item>
    <Item ID="2"/> <Item ID="3"/> <Item ID="4"/> <Item ID="5"/> <Item ID="6"/> <Item ID="7"/>)");
  auto mailed = [&] {
    std::map<int, int64_t> gifts;
    for (const auto read = Ask<ReadMail>("mail_id: -1"); auto& gift : read.add_items())
      gifts[gift.data_id()] += gift.count();
    return gifts;
  };
  EXPECT_EQ(mailed(), (std::map<int, int64_t>{{2, 1}}));
  Give(Me(), ItemIDs::VIP_POINT, 10);
  Give(Me(), package);
  EXPECT_EQ(mailed(), (std::map<int, int64_t>{{5, 7}}));
  StopClock(wednesday + day);
  Restart();
  EXPECT_EQ(mailed(), (std::map<int, int64_t>{{3, 1}, {7, 1}}));
}

TEST_F(Sales, ALevelPackageSendsEachStepOnceWhenAllItsLevelsAreReached) {
  constexpr int package = 40;
  StartWith(R"(<Item ID="2"/> <Item ID="3"/> <Item ID="40" Tags="LEVEL_PACKAGE">
      <AddItemGroup ID="1" Level="5"> <AddItem ID="2"/> </AddItemGroup>
      <AddItemGroup ID="2" Level="5" WorldLevel="2"> <AddItem ID="3"/> </AddItemGroup> </Item>)");
  Give(Me(), package);
  const struct {
    int level, worldLevel, ink, oil;
  } steps[] = {{4, 2, 0, 0}, {5, 1, 1, 0}, {5, 2, 1, 1}, {6, 3, 1, 1}};
  for (auto [level, worldLevel, inkAfter, oilAfter] : steps) {
    Me().Player().mutable_public_()->set_level(level);
    Me().Player().mutable_public_()->set_world_level(worldLevel);
    world->Next([](auto&) { return false; }, 1.1);  // seconds
    Ask<ReadMail>("mail_id: -1");
    EXPECT_EQ(std::pair(Count(ink), Count(oil)), std::pair(int64_t(inkAfter), int64_t(oilAfter))) << level;
  }
}

TEST_F(Sales, APassPaysEachStepOnceAndSellsTheNextOnes) {
  StartWith(R"(<Item ID="50" Type="SEASON_PASS" MaxLevel="2" Param2="10,25"> <AddItemGroup ID="1">
      <AddItem ID="2"/> <AddItem ID="2" Count="4"/> <AddItem ID="2" Count="9"/> </AddItemGroup>
      <AddItemGroup ID="2"> <AddItem ID="3"/> </AddItemGroup> </Item> <Item ID="2"/> <Item ID="3"/>)",
            R"(<Achievement ID="1" Type="SEASON" SeasonID="50"/> <Achievement ID="2" Type="SEASON" SeasonID="50"/>
      <Achievement ID="3" Type="SEASON" SeasonID="50"/>)");
  auto claim = [&](int track) {
    return Ask<UseCashItem>("item_data_id: 50 param1: {}", track).status() == StatusCode::SUCCESS;
  };
  const struct {
    int ink, rubies;
    bool pays;
  } steps[] = {{1, 90, true}, {5, 80, true}, {5, 55, false}};  // beyond its last level nothing more comes
  EXPECT_FALSE(claim(0));
  for (auto [inkAfter, rubies, pays] : steps) {
    EXPECT_EQ(Ask<BuyCashItem>("item_id: 50 param1: 1").status(), StatusCode::SUCCESS);
    EXPECT_EQ(claim(0), pays);
    EXPECT_EQ(std::pair(Count(ink), Count(RUBY)), std::pair(int64_t(inkAfter), int64_t(rubies)));
    EXPECT_FALSE(claim(0));
    EXPECT_FALSE(claim(1)) << "nobody has paid for that track";
  }
}

TEST_F(Sales, ANewMonthOfAPassBeginsLikeTheFirst) {
  StartWith(R"(<Item ID="2"/> <Item ID="50" Type="SEASON_PASS" Tags="MONTHLY" MaxLevel="1">
      <AddItemGroup ID="1"> <AddItem ID="2"/> </AddItemGroup>
      <AddItemGroup ID="2"> <AddItem ID="2" Count="10"/> </AddItemGroup> </Item>)",
            R"(<Achievement ID="1" Type="SEASON" SeasonID="50"/>)");
  for (int month : {0, 1}) {
    StopClock(wednesday + month * 30 * day);
    if (month) Restart();
    EXPECT_FALSE(HasTrack(RecordOf(Me(), 50), 1));
    OpenTrack(RecordOf(Me(), 50), 1);
    AchievementOf(Me(), 1).set_state(GoalState::COMPLETED);
    for (int track : {0, 1}) Ask<UseCashItem>("item_data_id: 50 param1: {}", track);
    EXPECT_EQ(Count(2), 11 * (month + 1));
  }
}

TEST_F(Sales, SomePassesAskAPriceByWhatWasBoughtOrAreClimbedByAllTogether) {
  constexpr int together = 51, defeated = 9;
  StartWithTables({{"Items", R"(<Item ID="2"/>
      <Item ID="50" Type="SEASON_PASS" Tags="PRICE_BY_COUNT" MaxLevel="9" Param2="10,25"/>
      <Item ID="51" Type="EVENT_PASS" MaxLevel="2" GlobvarID="9" GlobvarMinLongValue="100,200"> <AddItemGroup ID="1">
        <AddItem ID="2"/> <AddItem ID="2" Count="4"/> </AddItemGroup> </Item>)"},
                   {"Achievements", R"(<Achievement ID="1" Type="SEASON" SeasonID="50"/>
      <Achievement ID="2" Type="SEASON" SeasonID="50"/> <Achievement ID="3" Type="SEASON" SeasonID="50"/>)"},
                   {"GameData", R"(<Int Key="SharedPassResidentsPerDay">50</Int>)"}});
  for (int mission : {1, 2}) AchievementOf(Me(), mission).set_state(GoalState::COMPLETED);
  EXPECT_EQ(Ask<BuyCashItem>("item_id: 50 param1: 1").status(), StatusCode::SUCCESS);
  EXPECT_EQ(Count(RUBY), 100 - 10);

  auto claim = [&] { return Ask<UseCashItem>("item_data_id: {}", together).status() == StatusCode::SUCCESS; };
  AddToVariable(servers->accounts, ofAllPlayers, defeated, 99);
  EXPECT_FALSE(claim());
  AddToVariable(servers->accounts, ofAllPlayers, defeated, 1);
  EXPECT_TRUE(claim());
  EXPECT_FALSE(claim());
  StopClock(wednesday + 2 * day);
  Restart();
  EXPECT_TRUE(claim()) << "the residents have done their share on both days";
  EXPECT_EQ(Count(ink), 5);
}

TEST_F(Sales, WhatAllHaveReachedTogetherWaitsForWhoIsAwayForMonths) {
  constexpr int defeated = 9;
  StartWith(R"(<Item ID="2"/> <Item ID="51" Type="EVENT_PASS" Tags="MONTHLY" MaxLevel="1" GlobvarID="9"
      GlobvarMinLongValue="100"> <AddItemGroup ID="1"> <AddItem ID="2"/> </AddItemGroup> </Item>)");
  AddToVariable(servers->accounts, ofAllPlayers, defeated, 100);
  Me().Kept<TMailbox>().Clear();
  world.reset();
  for (int turn : {1, 2}) servers->Turn(turn);  // and has signed out
  for (int month : {1, 2}) {
    StopClock(wednesday + month * 30 * day);
    BeginDay(*servers);
  }
  Restart();
  EXPECT_EQ(Me().Kept<TMailbox>().mails_size(), 1);
}

TEST_F(Sales, ADailyPassHasASecondGiftForWhoHasPaidAndMailsWhatIsUntaken) {
  StartWith(R"(<Item ID="2"/> <Item ID="3"/> <Item ID="10010"/>)",
            R"(<Achievement ID="1" Type="RAROREV_PASS"> <AddItem ID="2"/> <SpecialAddItem ID="3"/> </Achievement>
      <Achievement ID="2" Type="RAROREV_PASS"> <AddItem ID="2" Count="10"/> <SpecialAddItem ID="3" Count="10"/> </Achievement>
      <Achievement ID="3" Type="RAROREV_PASS"> <SpecialAddItem ID="3" Count="100"/> </Achievement>)");
  for (int goal : {1, 2}) AchievementOf(Me(), goal).set_state(GoalState::COMPLETED);
  auto claim = [&](int goal, bool isSecond) {
    return Ask<GetAchievementReward>("id: {} special: {}", goal, isSecond).status() == StatusCode::SUCCESS;
  };
  EXPECT_FALSE(claim(1, true)) << "nobody has paid";
  Give(Me(), ItemIDs::UTILITY_DAILY_RAROREV_PASS_BONUS);
  for (auto [goal, isSecond, may] :
       {std::tuple(1, true, true), {1, true, false}, {1, false, true}, {1, true, false}, {3, true, false}})
    EXPECT_EQ(claim(goal, isSecond), may) << goal << isSecond;
  EXPECT_EQ(std::pair(Count(ink), Count(oil)), std::pair(1L, 1L));
  StopClock(wednesday + day);
  Restart();
  Ask<ReadMail>("mail_id: -1");
  EXPECT_EQ(std::pair(Count(ink), Count(oil)), std::pair(11L, 11L));
}

TEST_F(Sales, EachPaymentOpensItsOwnTrackOfAPass) {
  StartWith(R"(<Item ID="2"/> <Item ID="51" ParentID="50" RealPrice="10" AndroidID="road"/>
    <Item ID="3" ParentID="50" Buyable="true" CashPrice="0"> <AddItem ID="2"/> </Item>
    <Item ID="50" Type="SEASON_PASS" MaxLevel="1"> <AddItemGroup ID="1"> <AddItem ID="2"/> </AddItemGroup>
      <AddItemGroup ID="2"> <AddItem ID="2"/> </AddItemGroup> <AddItemGroup ID="3"> <AddItem ID="2"/> </AddItemGroup> </Item>)",
            R"(<Achievement ID="1" Type="SEASON" SeasonID="50"/>)");
  AchievementOf(Me(), 1).set_state(GoalState::COMPLETED);
  for (auto [count, status] : {std::pair(3, StatusCode::NOT_BUYABLE), {1, StatusCode::SUCCESS}}) {
    const auto bought = Ask<BuyCashItem>(
        R"(item_id: 51 cnt: {} receipt: '{{"store": "desktop", "product": "road", "transaction": "1"}}')", count);
    EXPECT_EQ(bought.status(), status) << "one payment is for one";
  }
  for (auto [track, isOpen] : {std::pair(0, true), {1, false}, {2, true}})
    EXPECT_EQ(Ask<UseCashItem>("item_data_id: 50 param1: {}", track).status() == StatusCode::SUCCESS, isOpen) << track;
  EXPECT_EQ(Buy(oil), StatusCode::SUCCESS) << "what belongs to a pass and is no product of the store opens no track";
}

TEST_F(Sales, APermitThatEndsLeavesNothingBehindThatWasReached) {
  StartWith(R"(<Item ID="2"/> <Item ID="60" Tags="GAME_PASS_WORKS_ONLY_ACH" TargetItemID="61,62"/>
      <Item ID="62" AchievementIDs="1,2"/>)",
            R"(<Achievement ID="1" Type="SEASON"> <AddItem ID="2"/> </Achievement>
      <Achievement ID="2" Type="SEASON"> <AddItem ID="2" Count="10"/> </Achievement>)");
  Give(Me(), Make<TItem>("data_id: 62 count: 1 days: 1"));
  AchievementOf(Me(), 1).set_state(GoalState::COMPLETED);
  StopClock(wednesday + 1.5 * day);
  Restart();
  Ask<ReadMail>("mail_id: -1");
  EXPECT_EQ(Count(ink), 1);
}

TEST_F(Sales, NothingIsSoldThatWouldGiveNothing) {
  StartWith(R"(<Item ID="2"/>
    <Item ID="60" Tags="GAME_PASS,GAME_PASS_WORKS_ONLY_ACH" TargetItemID="62"/> <Item ID="62" AchievementIDs="1,2"/>
    <Item ID="61" ParentID="60" Buyable="true" Price="5"> <AddItem ID="62" Days="30"/> </Item>
    <Item ID="70" Tags="SKIN_SHOP" Buyable="true" Price="5"> <AddItem ID="2"/> </Item>
    <Item ID="80" Tags="SELECTION_SET" Buyable="true" Price="5"> <AddItem ID="2" MinLevel="50"/> <AddItem ID="2"/> </Item>)",
            R"(<Achievement ID="1" Type="SEASON"/> <Achievement ID="2" Type="SEASON"/>)");
  EXPECT_EQ(Buy(61), StatusCode::SUCCESS);
  AchievementOf(Me(), 1).set_state(GoalState::GOT_REWARD);
  EXPECT_EQ(Buy(61), StatusCode::SUCCESS) << "something is left";
  AchievementOf(Me(), 2).set_state(GoalState::GOT_REWARD);
  EXPECT_EQ(Buy(61), StatusCode::NOT_BUYABLE);
  EXPECT_EQ(std::pair(Buy(70), Buy(70)), std::pair(int(StatusCode::SUCCESS), int(StatusCode::NOT_BUYABLE)));
  EXPECT_EQ(Buy(80), StatusCode::BAD_REQUEST) << "the first choice is for others";
}

TEST_F(Sales, ARowOfTheShopSellsOnItsDay) {
  StartWith(R"(<Item ID="2" Buyable="true" Price="5"/>
    <Item ID="50" Tags="CLIENT_SHOP"> <AddItemGroup ID="1" DayOfWeek="0"> <AddItem ID="2"/> </AddItemGroup> </Item>)");
  EXPECT_EQ(Buy(ink), StatusCode::NOT_BUYABLE);
  StopClock(wednesday + 4 * day);
  EXPECT_EQ(Buy(ink), StatusCode::SUCCESS);
}

TEST_F(Sales, ACouponCountsOnceAndUntilItsLastDay) {
  StartWith(R"(<Item ID="2"/>
    <Item ID="70" Type="COUPON" Code="SNOW" UntilAt="2025-06-19"> <AddItem ID="2"/> </Item>
    <Item ID="71" Type="COUPON" Code="THAW" UntilAt="2025-06-19"> <AddItem ID="2"/> </Item>)");
  auto redeem = [&](const char* code) { return Ask<UseCashItem>("code: '{}'", code).status(); };
  EXPECT_EQ(redeem("snow"), StatusCode::SUCCESS);
  EXPECT_EQ(redeem("SNOW"), StatusCode::ALREADY_USED_COUPON);
  StopClock(wednesday + day);
  EXPECT_EQ(redeem("THAW"), StatusCode::UNAVAILABLE_COUPON);
  EXPECT_EQ(Count(ink), 1);
}

TEST_F(Sales, ARoadThatEndsMailsWhatWasReached) {
  StartWith(
      R"(<Item ID="2"/> <Item ID="60" Tags="GAME_PASS_WORKS_ONLY_ACH" UntilAt="2025-06-19" AchievementIDs="1,2"/>)",
      R"(<Achievement ID="1" Type="SEASON"> <AddItem ID="2"/> </Achievement>
      <Achievement ID="2" Type="SEASON"> <AddItem ID="2" Count="10"/> </Achievement>)");
  AchievementOf(Me(), 1).set_state(GoalState::COMPLETED);
  for (int days : {0, 1, 2}) {
    StopClock(wednesday + days * day);
    Restart();
    world->Next([](auto&) { return false; }, 2);
    Ask<ReadMail>("mail_id: -1");
    EXPECT_EQ(Count(ink), days > 0) << days;
  }
}

TEST_F(Sales, APackageOfDaysGivesNothingAfterItsEnd) {
  StartWith(R"(<Item ID="2"/>
    <Item ID="60" Tags="DAILY_REWARDS_PACKAGE"> <AddItemGroup ID="1"> <AddItem ID="2"/> </AddItemGroup> </Item>)");
  Give(Me(), Make<TItem>("data_id: 60 count: 1 days: 2"));
  for (auto [days, shares] : {std::pair(1, 1), {40, 1}}) {
    StopClock(wednesday + days * day);
    Restart();
    Ask<ReadMail>("mail_id: -1");
    EXPECT_EQ(Count(ink), shares) << days;
  }
}

// The store may hold the first payment back until the second one is through.
TEST_F(Sales, APackageOfDaysThatWasPaidForTwiceGivesTwiceAsLong) {
  constexpr double evening = 8 * 3600;  // later than it was bought, also on the last day
  StartWith(R"(<Item ID="2"/> <Item ID="3"/>
    <Item ID="60" Tags="DAILY_REWARDS_PACKAGE,ONCE_PER_DAYS" Param1="2" RealPrice="10" AndroidID="moons">
      <AddItem ID="3"/> <AddItemGroup ID="1"> <AddItem ID="2"/> </AddItemGroup> </Item>)");
  for (int payment : {1, 2}) {
    const auto bought = Ask<BuyCashItem>(
        R"(item_id: 60 receipt: '{{"store": "desktop", "product": "moons", "transaction": "{}"}}')", payment);
    EXPECT_EQ(bought.status(), StatusCode::SUCCESS) << payment;
  }
  for (auto [days, shares] : {std::pair(1, 1), {4, 2}, {5, 2}}) {
    StopClock(wednesday + days * day + evening);
    Restart();
    Ask<ReadMail>("mail_id: -1");
    EXPECT_EQ(Count(ink), shares) << days;
  }
}

// The servers may be killed at any moment after a reply.
TEST_F(Sales, WhatIsConfirmedIsOnTheDisk) {
  StartWith(R"(<Item ID="2" Buyable="true" Price="1"/>)");
  EXPECT_EQ(Buy(ink), StatusCode::SUCCESS);
  EXPECT_EQ(CountOf(*Accounts(folder.path).Find(Me().Player().id()), ink), 1);
  EXPECT_EQ(Ask<Signup>("name: 'Lamp'").status(), StatusCode::SUCCESS);
  EXPECT_TRUE(Accounts(folder.path).FindByName("Lamp"));
  EXPECT_EQ(Ask<ConnectSocial>("sns_id: 'linked'").status(), StatusCode::SUCCESS);
  EXPECT_TRUE(Accounts(folder.path).Find("linked", 1));
}

// As a disk that is full, for as long as it lives.
struct RefusingDisk {
  explicit RefusingDisk(const std::filesystem::path& folder) {
    sqlite3_open((folder / "accounts.db").c_str(), &file);
    EXPECT_EQ(sqlite3_exec(file, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), SQLITE_OK);
  }
  ~RefusingDisk() { sqlite3_close(file); }
  sqlite3* file = nullptr;
};

TEST_F(Sales, WhatNoDiskTakesIsNotConfirmedAndComesAgain) {
  StartWith(R"(<Item ID="2"/> <Item ID="3" RealPrice="10" AndroidID="ink"> <AddItem ID="2"/> </Item>)");
  auto isAnswered = [&] {
    world->Send(
        Make<BuyCashItem>(R"(item_id: 3 receipt: '{"store": "desktop", "product": "ink", "transaction": "1"}')"));
    return world->Next([&](auto& one) { return one.id() == world->lastID; }, 0.2).id() == world->lastID;
  };
  servers->accounts.SaveNow();  // what is under way
  auto refuses = std::make_optional<RefusingDisk>(folder.path);
  EXPECT_FALSE(isAnswered());
  EXPECT_FALSE(isAnswered()) << "that it is delivered already, which a kill would undo";
  EXPECT_TRUE(EnterTown()) << "the field goes on";
  refuses.reset();
  EXPECT_TRUE(isAnswered());
  EXPECT_EQ(CountOf(*Accounts(folder.path).Find(Me().Player().id()), ink), 1);
}

TEST_F(Sales, WhatADiskRefusedIsWrittenLaterThoughNothingElseChanges) {
  StartWith(R"(<Item ID="2"/>)");
  servers->accounts.SaveNow();
  auto refuses = std::make_optional<RefusingDisk>(folder.path);
  Give(Me(), ink);
  auto save = [&] {
    servers->accounts.Save();
    std::this_thread::sleep_for(std::chrono::milliseconds(20));  // it is written beside
    TAccount stored;  // not by Accounts, which would write what they have read over what comes meanwhile
    ReadJson(RecordStore(folder.path, false).TakeStored()[Me().Player().id()][stored.GetTypeName()], stored);
    return std::ranges::any_of(stored.player().private_bag().items(),
                               [](const TItem& item) { return item.data_id() == ink && item.count() == 1; });
  };
  for (int time = 0; time < 3; time++) EXPECT_FALSE(save());
  refuses.reset();
  bool isKept = false;
  for (int time = 0; time < 100 && !isKept; time++) isKept = save();
  EXPECT_TRUE(isKept);
}

}  // namespace
