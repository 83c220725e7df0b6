// What seasons, missions and rest bring.
#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/social.pb.h"
#include "net/records/Parameters.h"
#include "server/model/Goals.h"
#include "server/model/Mail.h"
#include "server/model/Periods.h"
#include "server/world/progression/FirstSteps.h"
#include "server/world/ranking/Ladder.h"
#include "server/world/ranking/ranking.pb.h"

using namespace network;

namespace {

using Progress = WorldFixture;

// Each digit of the ink is of one kind.
TEST_F(Progress, WhatWasReachedAndNotTakenComesByMailOnce) {
  // Sets up a player's goals, points and items by hand, moves the clock and counts what the player
  // then owns. The tables hold only the rows a test needs, with amounts chosen so that the sum
  // tells which reward came and how often. Restart is the usual way to let the servers settle the
  // days that have passed, so the clock is moved before it. Where something must happen without a
  // restart, the test waits in real time instead. Several tests repeat the step to show that
  // nothing is paid twice.
  constexpr int ink = 2;
  StartWith(R"(<Item ID="2"/> <Item ID="50" Type="SEASON_PASS" Tags="MONTHLY" MaxLevel="1">
      <AddItemGroup ID="1"> <AddItem ID="2"/> </AddItemGroup> </Item>)",
            R"(<Achievement ID="1" Type="SEASON" SeasonID="50"/>
      <Achievement ID="2" Type="DAILY"> <AddItem ID="2" Count="10"/> </Achievement>
      <Achievement ID="3" Type="WEEKLY"> <AddItem ID="2" Count="100"/> </Achievement>
      <Achievement ID="4" Type="NORMAL" Tags="ACH_ADD_CLAN_RAID_SCORE"> <AddItem ID="2" Count="1000"/> </Achievement>
      <Achievement ID="5" Type="NORMAL" StartAt="--06-01" UntilAt="--06-20"> <AddItem ID="2" Count="10000"/>
      </Achievement>
      <Achievement ID="6" Type="NORMAL" StartAt="--06-01" UntilAt="--06-20" Tags="REPEAT" CompleteParam1="3">
        <AddItem ID="2" Count="100000"/> </Achievement>)");
  for (int goal : {1, 2, 3, 4, 5, 6}) AchievementOf(Me(), goal).set_state(GoalState::COMPLETED);
  // The goal repeats at every 3, so 7 holds two whole rounds and must pay 100000 twice.
  AchievementOf(Me(), 6).set_param1(7);  // reached twice
  world->Next([](auto&) { return false; }, 2);
  // After 20 days the day, the week, the month and the dated goals are over. After 80 nothing more
  // may come.
  for (int days : {20, 80}) {
    StopClock(wednesday + days * day);
    Restart();
    Ask<ReadMail>("mail_id: -1");
    // One from the season pass, then 10, 100, 1000 and 10000 from goals 2 to 5, and twice 100000
    // from goal 6. A digit that is off names the goal that was paid wrongly.
    EXPECT_EQ(Count(ink), 211111);
  }
}

TEST_F(Progress, ASeasonPaysByTierAndPlaceAndEachOfItsDaysByTier) {
  constexpr int ofTier = 2, ofPlace = 3, ofDay = 4;
  constexpr int waits = 1, wasTaken = 2;  // goals of the season
  // Tier 1 ends at 99 points and tier 2 begins at 100. The first place is worth 9 of item 3, the
  // second 4.
  StartWith(R"(<Item ID="-26" Season="1" StartAt="2025-06-01" UntilAt="2025-06-30" EventID="50">
      <Rank Level="1" MaxScore="99"> <RankAddItem ID="2"/> </Rank>
      <Rank Level="2" MinScore="100"> <RankAddItem ID="2" Count="5"/> </Rank> </Item>
    <Item ID="7" Type="RANKING" RankingID=")" +
                std::to_string(RankingIDs::RANK_HONOR) +
                R"("> <AddItemGroup ID="1"> <AddItem ID="3" Count="9"/> </AddItemGroup>
      <AddItemGroup ID="2"> <AddItem ID="3" Count="4"/> </AddItemGroup> </Item>
    <Item ID="8701"> <AddItemGroup ID="1" Level="1"> <AddItem ID="4"/> </AddItemGroup>
      <AddItemGroup ID="2" Level="2"> <AddItem ID="4" Count="6"/> </AddItemGroup> </Item>
    <Item ID="2"/> <Item ID="3"/> <Item ID="4"/>)",
            R"(<Achievement ID="1" EventID="50"> <AddItem ID="3" Count="20"/> </Achievement>
               <Achievement ID="2" EventID="50"/>)");
  AchievementOf(Me(), waits).set_state(GoalState::COMPLETED);
  AchievementOf(Me(), wasTaken).set_state(GoalState::GOT_REWARD);
  // Somebody with more points puts the player in second place.
  SetRankPoint(servers->accounts.Create("stronger", 1), 300);
  SetRankPoint(Me(), 150);
  EXPECT_EQ(Ask<UseCashItem>("item_data_id: 8701").status(), StatusCode::SUCCESS);
  // The daily reward can be taken once a day, and the clock has not moved since.
  EXPECT_NE(Ask<UseCashItem>("item_data_id: 8701").status(), StatusCode::SUCCESS);
  StopClock(wednesday + 20 * day);
  Restart();
  // With 150 points the player is in tier 2: 5 for the season and 6 for the day. Item 3 comes from
  // two sources, 20 for the goal that was reached but not taken and 4 for second place.
  EXPECT_EQ(std::tuple(Count(ofTier), Count(ofPlace), Count(ofDay)), std::tuple(5, 20 + 4, 6));
  // Both goals begin anew with the season's end, the one already rewarded as well.
  for (int goal : {waits, wasTaken}) EXPECT_EQ(StateOfGoal(Me(), goal), GoalState::DOING) << goal;
}

TEST_F(Progress, AYearlySeasonEndsThoughNobodyWasHereThatDay) {
  constexpr int medal = 2;
  // The season runs from 2 July to 1 July, so there is no gap between two of them and the next
  // begins the day after the last one ends.
  StartWith(R"(<Item ID="2"/> <Item ID="-26" Season="1" StartAt="--07-02" UntilAt="--07-01">
      <Rank Level="1"> <RankAddItem ID="2"/> </Rank> </Item>)");
  const int season = LadderSeason::At(ServerDate()).number;
  Me().Kept<TLadder>().set_season(season);
  SetRankPoint(Me(), 150);
  // After 5 days the season still runs. After 20 it has ended and pays its medal, though no
  // restart fell on the day itself. After 40 the medal must not come again.
  for (auto [days, medals] : {std::pair(5, 0), {20, 1}, {40, 1}}) {
    StopClock(wednesday + days * day);
    Restart();
    EXPECT_EQ(Count(medal), medals) << days;
  }
  EXPECT_EQ(Me().Kept<TLadder>().last_points(), 150);
  EXPECT_EQ(LadderSeason::At(ServerDate()).number, season + 1);
  // Gives the next season a player with points, while Me() wins none in it.
  SetRankPoint(servers->accounts.Create("another", 1), 150);
  StopClock(wednesday + 400 * day);
  Restart();
  // The 150 points of the season before must not be carried on as if they were won in this one.
  EXPECT_EQ(Me().Kept<TLadder>().last_points(), 0) << "who stayed away has no place in the next season";
}

TEST_F(Progress, TheLaddersDayPaysOnlyThoseWhoMayEnterIt) {
  constexpr int drum = 4;
  StartWithTables({{"Items", R"(<Item ID="-26" Season="1" StartAt="2025-06-01"> <Rank Level="1" MaxScore="99"/> </Item>
                        <Item ID="8701"> <AddItemGroup ID="1" Level="1"> <AddItem ID="4"/> </AddItemGroup> </Item>
                        <Item ID="4"/>)"},
                   {"GameData", R"(<Int Key="Popup_RankHonor_Requirement_MinLevel">2</Int>)"}});
  for (int level : {1, 2}) {
    // Level 1 gets nothing and level 2 gets one drum. Both ask on the same day, so the refusal
    // must not have used up the day's reward.
    Me().Player().mutable_public_()->set_level(level);
    Ask<UseCashItem>("item_data_id: 8701");
    EXPECT_EQ(Count(drum), level - 1);
  }
}

TEST_F(Progress, APromotionLeadsToTheNextGradeAndExperienceToItsRewards) {
  constexpr int first = 1, second = 2, ofLevelTwo = 3, ofLevelThree = 4;
  // The steps add up: level 2 takes 10 experience and level 3 another 20, so 30 in all.
  StartWithTables({{"Items", R"(<Item ID="-18"/>)"},
                   {"Achievements", R"(<Achievement ID="1" Type="MISSION_PROMOTE" Grade="1"/>
                        <Achievement ID="2" Type="MISSION_PROMOTE" Grade="2"/>
                        <Achievement ID="3" Tags="ACH_PLAYER_MISSION_LEVEL" Param1="2"/>
                        <Achievement ID="4" Tags="ACH_PLAYER_MISSION_LEVEL" Param1="3"/>)"},
                   {"GameData", R"(<IntArray Key="MissionEXPs">10,20</IntArray>)"}});
  auto states = [&](int one, int other) { return std::pair(StateOfGoal(Me(), one), StateOfGoal(Me(), other)); };
  // The second grade stays closed until the reward of the first is taken; completing it is not
  // enough.
  EXPECT_EQ(states(first, second), std::pair(GoalState::READY, GoalState::DISABLED));
  AchievementOf(Me(), first).set_state(GoalState::COMPLETED);
  EXPECT_EQ(Ask<GetAchievementReward>("id: 1").status(), StatusCode::SUCCESS);
  EXPECT_EQ(states(first, second), std::pair(GoalState::GOT_REWARD, GoalState::READY));
  // 29 is one short of level 3, and the single point after it makes the difference.
  Give(Me(), ItemIDs::MISSION_EXP, 29);
  EXPECT_EQ(states(ofLevelTwo, ofLevelThree), std::pair(GoalState::COMPLETED, GoalState::DOING));
  Give(Me(), ItemIDs::MISSION_EXP, 1);
  EXPECT_EQ(StateOfGoal(Me(), ofLevelThree), GoalState::COMPLETED);
}

TEST_F(Progress, RestPaysByTheMinuteWithItsBonusAndForADayAtMost) {
  constexpr int dew = 2, cushion = 3;
  StartWithTables({{"Items", R"(<Item ID="2"/> <Item ID="3" Tags="BONUS_AFK_REWARD" BonusPercent="50"/>)"},
                   {"Maps", R"(<Map ID="9" ConquerAchievementID="6" ConquerOrder="1"> <AfkAddItem ID="2"/> </Map>
                        <Map ID="10000" Mode="1" Type="LOBBY" Tags="AFK_REWARD" ConquerAchievementID="5" ConquerOrder="2">
                        <AfkAddItem ID="2" Count="10"/> </Map>)"},
                   {"Achievements", R"(<Achievement ID="5"/> <Achievement ID="6"/>)"}});
  for (int conquest : {5, 6}) AchievementOf(Me(), conquest).set_state(GoalState::COMPLETED);
  Me().Player().mutable_public_()->set_current_map_id(10000);
  // The clock stands still during the wait, so the 2 real seconds only let the servers notice the
  // new time and add no rest.
  auto restUntil = [&](double time) {
    StopClock(time);
    world->Next([](auto&) { return false; }, 2);  // seconds
    return Count(dew);
  };
  // The first look only starts the count: there is no earlier moment from which rest could be
  // paid.
  EXPECT_EQ(restUntil(wednesday + 100), 0);
  // 305 seconds are five whole minutes at 10 dew, the rate of map 10000, where the player is. Map
  // 9 with its 1 adds nothing.
  EXPECT_EQ(restUntil(wednesday + 100 + 305), 50);
  Give(Me(), cushion);
  // Five more minutes, now with the cushion's 50 percent: 15 a minute make 75. What was paid
  // before is not raised.
  EXPECT_EQ(restUntil(wednesday + 100 + 605), 50 + 75);
  // Nearly three days have passed, but only 24 hours are paid: 1440 minutes at 15.
  EXPECT_EQ(restUntil(wednesday + 3 * day), 125 + 24 * 60 * 15);
}

TEST_F(Progress, TheWayChestFillsByTheMinuteUpToItsLimit) {
  constexpr int dew = 2, basket = 3;
  StartWithTables({{"Items", R"(<Item ID="-47"/> <Item ID="2"/>
                        <Item ID="3" Tags="BONUS_CONQUER_MINUTES" Minutes="30"/>)"},
                   {"Maps", R"(<Map ID="9" ConquerAchievementID="6"> <ConquerAddItem ID="2"/> </Map>)"},
                   {"Achievements", R"(<Achievement ID="6"/>)"},
                   {"GameData", R"(<IntArray Key="ConquerMinutes">10,60</IntArray>)"}});
  AchievementOf(Me(), 6).set_state(GoalState::COMPLETED);
  Restart();  // now it knows of the conquest
  double now = wednesday;
  // The chest opens from 10 minutes on and holds 60. At 9 it gives nothing but keeps its minutes,
  // so one more makes 10. Of the first 200 minutes 60 count, and of the second 90, as the basket
  // adds 30 to the limit.
  for (auto [minutes, dewAfter] : {std::pair(9, 0), {1, 10}, {200, 10 + 60}, {200, 70 + 90}}) {
    StopClock(now += minutes * 60);
    Ask<UseCashItem>("item_data_id: {}", ItemIDs::CONQUER_REWARD);
    EXPECT_EQ(Count(dew), dewAfter) << minutes;
    // Given only after the third opening, and valid for a day, which covers the 200 minutes that
    // follow.
    if (dewAfter == 70) RecordOf(Me(), basket).set_until_at(uint32_t(now + day));
  }
}

TEST_F(Progress, NothingWaitsForADateFromWhichTheClockWasSetBack) {
  constexpr int key = 2, dew = 3;
  StartWithTables({{"Items", R"(<Item ID="-47"/> <Item ID="2" Type="TICKET" RegenPeriod="60" RegenMaxCount="9"/>
                        <Item ID="3"/>)"},
                   {"Maps", R"(<Map ID="9" ConquerAchievementID="6"> <ConquerAddItem ID="3"/> </Map>)"},
                   {"Achievements", R"(<Achievement ID="6"/>)"},
                   {"GameData", R"(<IntArray Key="ConquerMinutes">1,60</IntArray>)"}});
  AchievementOf(Me(), 6).set_state(GoalState::COMPLETED);
  // The servers live 90 days ahead for a while, so the times they note there lie in the future
  // once the clock goes back.
  StopClock(wednesday + 90 * day);
  Restart();
  const auto tomorrow = uint32_t(wednesday + 91 * day);
  // An empty ticket begins to refill from this later time.
  Me().FindItemByDataID(key)->set_count(0);
  for (int id : {ItemIDs::MISSION_DAILY_LIMIT, ItemIDs::MISSION_PROMOTE_LIMIT})
    *Me().Player().mutable_private_bag()->add_items() =
        Make<TItem>(fmt::format("data_id: {} count: 1 until_at: {}", id, tomorrow));
  // The first restart meets the clock set back, and the second comes five minutes later, when
  // refilling must have started from the new time.
  for (int minute : {0, 5}) {
    StopClock(wednesday + minute * 60);
    Restart();
  }
  Ask<UseCashItem>("item_data_id: {}", ItemIDs::CONQUER_REWARD);
  // One key for each 60 seconds and one dew for each minute, so 5 of both. Had the old times been
  // kept, both would still be 0.
  EXPECT_EQ(std::pair(Count(key), Count(dew)), std::pair(5L, 5L));
  // The limits were to last until a tomorrow that is now 91 days away, and must be dropped
  // instead.
  for (int id : {ItemIDs::MISSION_DAILY_LIMIT, ItemIDs::MISSION_PROMOTE_LIMIT}) EXPECT_EQ(Count(id), 0);
}

TEST_F(Progress, PointsOfAchievementsBuyTheirLevels) {
  StartWith(R"(<Item ID="-3"/> <Item ID="8001" Param1="10,20"> <AddItem ID="2"/> </Item> <Item ID="2"/>)");
  auto take = [&] { return Ask<UseCashItem>("item_data_id: 8001").status() == StatusCode::SUCCESS; };
  // Points are spent on the levels, which cost 10 and then 20. 9 are too few; 12 buy the first and
  // leave 2; 19 are again one short; 20 buy the second.
  for (auto [points, isEnough] : {std::pair(9, false), {3, true}, {17, false}, {1, true}}) {
    Give(Me(), ItemIDs::ACHIEVEMENT_EXP, points);
    EXPECT_EQ(take(), isEnough) << points;
  }
  EXPECT_EQ(Count(2), 2);
}

TEST_F(Progress, ADailyRewardBringsOnlyTheGoalOfTheDayNearer) {
  constexpr int ofDay = 2, ofWeek = 3;
  StartWith("", R"(<Achievement ID="1" Type="DAILY"/> <Achievement ID="2" Tags="ACH_DAILY_REWARD"/>
      <Achievement ID="3" Tags="ACH_WEEKLY_REWARD"/>)");
  // Completed but not yet rewarded: it is the taking of the reward that must count for goal 2.
  AchievementOf(Me(), 1).set_state(GoalState::COMPLETED);
  Ask<GetAchievementReward>("id: 1");
  EXPECT_EQ(std::pair(StateOfGoal(Me(), ofDay), StateOfGoal(Me(), ofWeek)),
            std::pair(GoalState::COMPLETED, GoalState::DOING));
}

TEST_F(Progress, OnlyABetterWeaponEndsTheQuestForOne) {
  // Weapon 3 has the higher grade and the largest Param1, but its skill has a CoolTime and no
  // ATTACK tag. Weapon 4 is of the old one's grade, and its attack has 120 instead of 100.
  StartWithTables({{"Items", R"(<Item ID="2" Type="WEAPON" Grade="1" DefaultSkillID="1"/>
                       <Item ID="3" Type="WEAPON" Grade="2" DefaultSkillID="2"/>
                       <Item ID="4" Type="WEAPON" Grade="1" DefaultSkillID="3"/>)"},
                   {"Skills", R"(<Skill ID="1" Tags="ATTACK" Param1="100"/> <Skill ID="2" CoolTime="6" Param1="250"/>
                       <Skill ID="3" Tags="ATTACK" Param1="120"/>)"},
                   {"Achievements", fmt::format(R"(<Achievement ID="{}"/>)", betterWeaponQuest)}});
  // Each try starts again with weapon 2 in hand, so that both are compared with the same one.
  for (auto [weapon, state] : {std::pair(3, GoalState::DOING), {4, GoalState::COMPLETED}}) {
    *Me().Player().mutable_game()->mutable_equip_items(0) = GiftOf(2);
    Give(Me(), weapon);
    Ask<UseCashItem>("item_id: {}", RecordOf(Me(), weapon).id());
    EXPECT_EQ(StateOfGoal(Me(), betterWeaponQuest), state) << weapon;
  }
}

TEST_F(Progress, NewcomersGetTheirSheetsLater) {
  constexpr int sheet = 5;
  StartWith(R"(<Item ID="5" Type="ATTENDANCE" MinLevel="2"/>)");
  // The sheet is handed out at a restart, and only once the level has reached MinLevel.
  for (auto [level, sheets] : {std::pair(1, 0), {2, 1}}) {
    Me().Player().mutable_public_()->set_level(level);
    Restart();
    EXPECT_EQ(Count(sheet), sheets);
  }
}

TEST_F(Progress, ASeasonsSheetIsFilledOnceInIt) {
  constexpr int regular = 5, ofSummer = 6;
  // Each sheet has a single group, so one day attended fills it.
  StartWith(R"(<Item ID="5" Type="ATTENDANCE"> <AddItemGroup ID="1"/> </Item>
    <Item ID="6" Type="ATTENDANCE" StartAt="--06-01" UntilAt="--07-30"> <AddItemGroup ID="1"/> </Item>)");
  for (int sheet : {regular, ofSummer}) {
    DaysAttended.Set(RecordOf(Me(), sheet), 1);
    // The date is kept as a decimal number, year first, then month and day.
    LastAttended.Set(RecordOf(Me(), sheet), 20250618);
  }
  StopClock(wednesday + day);
  Restart();
  // The regular sheet starts over on the next day. The one with dates stays filled as long as its
  // season lasts.
  EXPECT_EQ(DaysAttended(RecordOf(Me(), regular)), 0);
  EXPECT_EQ(DaysAttended(RecordOf(Me(), ofSummer)), 1);
}

TEST_F(Progress, StakesAreFilledUpEachDayAndDoNotPileUp) {
  // EventStakes lists the items that serve as stakes, and Param1 says how many a player gets.
  StartWithTables(
      {{"Items", R"(<Item ID="2" Param1="5"/>)"}, {"GameData", R"(<IntArray Key="EventStakes">2</IntArray>)"}});
  EXPECT_EQ(Count(2), 5);
  Pay(Me(), 2, 3);
  // After paying 3 of 5 the player has 2 and is filled up to 5, not given 5 more. On the second
  // day nothing was spent, and 5 must remain 5.
  for (int days : {1, 2}) {
    StopClock(wednesday + days * day);
    Restart();
    EXPECT_EQ(Count(2), 5);
  }
}

TEST_F(Progress, AMailedPieceIsTakenApartByItsLevel) {
  StartWith(
      R"(<Item ID="1" Tags="UNSTACKABLE_ITEM,INVENTORY_ITEM"> <MailDecomposeAddItemGroup Level="1"> <AddItem ID="2"/>
      </MailDecomposeAddItemGroup> <MailDecomposeAddItemGroup Level="2"> <AddItem ID="2" Count="7"/>
      </MailDecomposeAddItemGroup> </Item> <Item ID="2"/>)");
  // Two pieces of level 2 come in one gift.
  SendMail(Me(), {.text = "", .gifts = {Make<TItem>("data_id: 1 count: 2 level: 2")}});
  Ask<ReadMail>("mail_id: -1 decompose: true");
  // The group of level 2 gives 7 for each of the two pieces. The group of level 1 would have made
  // only 2.
  EXPECT_EQ(Count(2), 14);
}

}  // namespace
