// What runs ask for, how they grow harder and what they pay.
#include <gmock/gmock.h>

#include "RunFixture.h"
#include "core/RankingIDs.h"
#include "data/ResourceMap.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/notices.pb.h"
#include "server/Calendar.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"
#include "server/model/Scores.h"
#include "server/model/model.pb.h"
#include "server/world/clan/Clans.h"
#include "server/world/pets/PetSlots.h"

using namespace network;

namespace {

constexpr int ticket = 2, ink = 3, blot = 1;
using Runs = RunFixture;

TEST_F(Runs, DontStartWithAGameThatHasNoRules) {
  try {
    StartWithMaps(R"(<Map ID="20" Type="RAID_EVENT" Mode="102" FileNames="Yard"/>)");
    FAIL() << "the room would be a town";
  } catch (const std::runtime_error& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("Map 20 is a game of the kind RAID_EVENT"));
  }
}

TEST_F(Runs, GrowHarderByTheStepAndKeepTheFarthest) {
  StartWithMaps(R"(
    <Map ID="20" Type="RAID_GOD" FieldLevel="10" MaxWave="3" MonsterID="1" BossID="9"> <AddItemGroup ID="1"/> </Map>
    <Map ID="30" Type="CHAOS" FieldLevel="10" RequiredScore="6,6" MonsterID="1" BossID="9"> <AddItemGroup ID="1"/> </Map>
    <Map ID="40" Type="RANK_CONQUER" Tags="MAIN" Group="4" Grade="1"/>
    <Map ID="41" Type="RANK_CONQUER" Group="4" FieldLevel="10" RequiredScore="6,6" MonsterID="1" BossID="9">
      <AddItemGroup ID="1"/> </Map>)",
                {{"GameData", R"(<IntArray Key="RankConquerMapCount">1</IntArray>)"}});
  for (auto [mapID, each, first, second, all] :
       {std::array{20, 4, 1, 2, 3}, {30, 6, 33, 66, 100}, {41, 6, 33, 66, 100}}) {
    SCOPED_TRACE(mapID);
    auto reached = [&] { return BestOf(Me(), *ResourceMap::Get(mapID)).reached; };
    for (auto [fallen, farthest] : {std::pair(each - 1, 0), {each, first}, {2 * each, second}}) {
      Play(mapID);
      Defeat(fallen);
      Run().Lose();
      EXPECT_EQ(reached(), farthest) << fallen;
    }
    Play(mapID);
    std::vector<int> levels(size_t(each), 10);
    levels.resize(size_t(2 * each), 11);
    levels.push_back(12);
    EXPECT_EQ(Defeat(99), levels);
    EXPECT_TRUE(Run().HasWon());
    EXPECT_EQ(reached(), all);
  }
}

TEST_F(Runs, AWonConquestBringsThePointsThatOpenTheNext) {
  StartWithMaps(R"(
    <Map ID="40" Type="RANK_CONQUER" Tags="MAIN" Group="4" Grade="1"/>
    <Map ID="41" Type="RANK_CONQUER" Group="4" RankingScore="30" BossID="9"/>
    <Map ID="50" Type="RANK_CONQUER" Tags="MAIN" Group="5" Grade="1" RequiredRankingScore="30"/>
    <Map ID="51" Type="RANK_CONQUER" Group="5" RankingScore="7" BossID="9"/>
    <Map ID="60" Type="RANK_CONQUER" Tags="MAIN" Group="6" Grade="1" RequiredRankingScore="38"/>
    <Map ID="61" Type="RANK_CONQUER" Group="6" BossID="9"/>
    <Map ID="70" Type="RANK_CONQUER" Tags="MAIN" Group="7" Grade="2"/>
    <Map ID="71" Type="RANK_CONQUER" Group="7" BossID="9"/>)",
                {{"GameData", R"(<IntArray Key="RankConquerMapCount">3,0</IntArray>)"},
                 {"Achievements", R"(<Achievement ID="1" Tags="ACH_WIN" CompleteParam1="9"/>)"}});
  const struct {
    int mapID, status;
  } runs[] = {{51, StatusCode::CANNOT_DO_NOW},
              {41, StatusCode::SUCCESS},
              {51, StatusCode::SUCCESS},
              {61, StatusCode::CANNOT_DO_NOW},
              {71, StatusCode::CANNOT_DO_NOW}};  // not of this week
  for (auto [mapID, status] : runs) {
    EXPECT_EQ(Play(mapID), status) << mapID;
    if (status == StatusCode::SUCCESS) Run().Win();
  }
  EXPECT_EQ(ScoreOf(Me(), RankingIDs::RANK_CONQUER), 37);
  EXPECT_EQ(AchievementOf(Me(), 1).param1(), 2) << "each victory counts once";
}

TEST_F(Runs, OnlyAConquestThatPaysNothingGivesHalfOfItsTicketsBack) {
  StartWithMaps(R"(<Map ID="40" Type="RANK_CONQUER" Tags="MAIN" Group="4" Grade="1"/>
    <Map ID="41" Type="RANK_CONQUER" Group="4" BossID="9" Ticket="2" RequiredTicketCnt="2">
      <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup> </Map>)",
                {{"GameData", R"(<IntArray Key="RankConquerMapCount">1</IntArray>)"}});
  Give(Me(), 2, 4);
  Play(41);
  Run().Win();
  EXPECT_EQ(std::pair(Count(2), Count(3)), std::pair(int64_t(2), int64_t(1)));
  Play(41);
  Run().Lose();
  EXPECT_EQ(Count(2), 1);
}

// Tickets are filled up to three each morning. A game begins in the evening and ends after midnight.
TEST_F(Runs, WhatAMorningHasReplacedOfAPriceIsNotGivenBackAsWell) {
  constexpr int key = 4;
  StartWithMaps(R"(<Map ID="40" Type="RANK_CONQUER" Tags="MAIN" Group="4" Grade="1"/>
    <Map ID="41" Type="RANK_CONQUER" Group="4" BossID="9" Ticket="4" RequiredTicketCnt="2"/>)",
                {{"Items", R"(<Item ID="4" Type="TICKET" MaxCount="3"/>)"},
                 {"GameData", R"(<IntArray Key="RankConquerMapCount">1</IntArray>)"}});
  const struct {
    bool isStopped;  // by the servers, so that all comes back in place of half
    int evening, morning;
  } cases[] = {{false, 3, 3}, {false, 6, 6}, {true, 2, 3}, {true, 6, 6}};
  double now = wednesday;
  for (auto [isStopped, evening, morning] : cases) {
    SCOPED_TRACE(fmt::format("{} {}", isStopped, evening));
    RecordOf(Me(), key).clear_count();
    RecordOf(Me(), key).clear_param3();
    Give(Me(), key, evening);
    ASSERT_EQ(Play(41), StatusCode::SUCCESS);
    if (isStopped) {
      edge.reset();
      world.reset();
      servers.reset();
    }
    StopClock(now += day);
    if (isStopped) {
      Restart();
      edge = EnterTown();
    } else {
      BeginDay(Me());
      Run().Lose();
    }
    EXPECT_EQ(Count(key), morning);
  }
}

TEST_F(Runs, EachFloorOfTheTowerIsHarderAndHasItsOwnPriceAndReward) {
  StartWithMaps(R"(<Map ID="20" Type="MOONLIGHT" Ticket="2" RankingID="7" FieldLevel="10" MonsterID="1" BossID="9">
    <Wave Floor="1"/> <Wave Floor="2" Cost="3"/> <Wave Floor="3" Boss="true"/>
    <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup>
    <AddItemGroup ID="2"> <AddItem ID="3" Count="20"/> </AddItemGroup> </Map>)");
  Give(Me(), ticket, 9);
  EXPECT_NE(Play(20, "wave: 2"), StatusCode::SUCCESS);
  const struct {
    int floor;
    std::vector<int> levels;
    int tickets, ink;
  } floors[] = {{1, {10, 10, 10, 10, 10}, 8, 1}, {2, {12, 12, 12, 12, 12}, 5, 21}, {3, {14}, 4, 21}};
  for (auto& [floor, levels, ticketsLeft, inkAfter] : floors) {
    EXPECT_EQ(Play(20, "wave: " + std::to_string(floor)), StatusCode::SUCCESS);
    EXPECT_EQ(Defeat(99), levels);
    EXPECT_EQ(std::pair(Count(ticket), Count(ink)), std::pair(int64_t(ticketsLeft), int64_t(inkAfter)));
    EXPECT_EQ(ScoreOf(Me(), 7), floor);
  }
  EXPECT_NE(Play(20, "wave: 3"), StatusCode::SUCCESS) << "it is cleared";
}

TEST_F(Runs, TheBossOfTheWorldRanksByTheDamageOfTheBestRun) {
  StartWithMaps(R"(<Map ID="20" Type="RAID_GLOBAL" BossID="9"/>)");
  for (int damage : {70, 40}) {
    Play(20);
    Run().HandleHit(Player().Unit(), *Room().Find(Run().bossID), damage);
    Run().HandleHit(Player().Unit(), Run().Spawn(blot, {}), 500);  // who is not the boss
    Run().Lose();
    EXPECT_EQ(ScoreOf(Me(), RankingIDs::MODE_RAID_GLOBAL), 70);
  }
}

TEST_F(Runs, SomeWavesOfARaidComeWithABuff) {
  constexpr int rage = 3;
  StartWithMaps(R"(<Map ID="20" Type="RAID_GOD" MaxWave="3" MonsterID="1"> <Wave/> <Wave BuffID="3"/> </Map>)",
                {{"Buffs", R"(<Buff ID="3" Time="9"/>)"}});
  Play(20);
  auto isEnraged = [&] {
    return std::ranges::count(Room().Monsters()[0]->record->buffs().buffs(), rage, &TBuff::data_id) > 0;
  };
  EXPECT_FALSE(isEnraged());
  Defeat(4);
  EXPECT_TRUE(isEnraged());
}

TEST_F(Runs, AllMonstersOfAVariantAreUnderItsBuffAndLeaveMore) {
  StartWithMaps(R"(<Map ID="20" Type="DUNGEON" Mode="1" MonsterID="9">
                     <Prefix ID="4" ProbPercent="100" EnemyBuffID="7"><AddItem ID="3" Count="2"/></Prefix></Map>
                   <Map ID="21" Type="DUNGEON" Mode="1"><Prefix ID="4" ProbPercent="0"/></Map>)",
                {{"Buffs", R"(<Buff ID="7" Time="5"/>)"}});
  edge->Ask<network::JoinRoom::Result>(Make<network::JoinRoom>("map_id: 21"));
  EXPECT_EQ(Room().record->prefix(), 0);
  edge->Ask<network::JoinRoom::Result>(Make<network::JoinRoom>("map_id: 20"));
  EXPECT_EQ(Room().record->prefix(), 4);
  EdgeUnit& monster = Run().Spawn(9, {});
  for (int i = 0; i < 20; i++) {
    Room().Update(1);
    EXPECT_EQ(monster.record->buffs().buffs_size(), 1) << i;
  }
  StrikeDown(Room(), Player().Unit(), monster);
  EXPECT_EQ(Count(3), 2);
}

TEST_F(Runs, PetsLearnFromABossThatPromisesIt) {
  StartWithMaps(
      R"(<Map ID="20" Type="DUNGEON" Mode="1"/>)",
      {{"Items",
        R"(<Item ID="5" Type="PET" Tags="UNSTACKABLE_ITEM" MaxLevel="9"><RequiredEXP>100</RequiredEXP></Item>)"},
       {"Units", R"(<Unit ID="8" RewardPetEXP="20"/>)"}});
  const int64_t called = GivePiece(5), resting = GivePiece(5);
  CallOut(Me(), *Me().FindItem(called), -1);
  edge->Ask<network::JoinRoom::Result>(Make<network::JoinRoom>("map_id: 20"));
  StrikeDown(Room(), Player().Unit(), Run().Spawn(8, {}));
  EXPECT_EQ(Me().FindItem(called)->exp(), 20);
  EXPECT_EQ(Me().FindItem(resting)->exp(), 0);
}

TEST_F(Runs, TheBossOfAnEventIsWorthTenMonsters) {
  StartWithMaps(R"(<Map ID="20" Type="EVENT_WAVE" MaxWave="2" MonsterID="1" BossID="9"/>)");
  Play(20);
  Defeat(99);
  EXPECT_EQ(Room().GameOf(Player()).score(), 4 + 10);
}

TEST_F(Runs, ALostFightOfSeveralCountsByTheDamageAndTheirBossHasMoreHealth) {
  StartWithMaps(R"(<Map ID="20" Type="RAID_GOD" BossID="9"/> <Map ID="30" Type="RAID_GOD" MaxPlayers="4" BossID="9">
                  <AddItemGroup ID="1"/> </Map>)",
                {{"GameData", R"(<Float Key="PartyBossHealthPercent">50</Float>)"}});
  auto healthOfBoss = [&] { return Room().Find(Run().bossID)->record->max_hp(); };
  Play(20);
  const int64_t alone = healthOfBoss();
  Play(30);
  EXPECT_EQ(healthOfBoss(), 2 * alone);
  Run().HandleHit(Player().Unit(), *Room().Find(Run().bossID), healthOfBoss() / 4);
  Run().Lose();
  EXPECT_EQ(BestOf(Me(), *ResourceMap::Get(30)).reached, 25);
}

TEST_F(Runs, WavesOfATimedDungeonPayByTheirLevelAndMayBeBegunWithOnceReached) {
  StartWithMaps(
      R"(<Map ID="20" Mode="5" Type="TIME_LIMITED_WORLD" Timer="60" FieldLevel="10" RequiredScore="6,6,6" MonsterID="1">
        <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup> </Map>)",
      {{"Items", R"(<Item ID="8020"/>)"}, {"Achievements", R"(
        <Achievement ID="1" Tags="ACH_TIME_LIMITED_WORLD_LEVEL" Param1="20" Param2="2" CompleteParam1="2"/>
        <Achievement ID="2" Tags="ACH_TIME_LIMITED_WORLD_LEVEL" Param1="20" Param2="4" CompleteParam1="4"/>
        <Achievement ID="3" Tags="ACH_TIME_LIMITED_WORLD_LEVEL" Param1="21" Param2="9"/>)"}});
  AchievementOf(Me(), 3).set_state(GoalState::COMPLETED);  // of another dungeon
  EXPECT_EQ(Play(20, "level: 2"), StatusCode::CANNOT_DO_NOW);
  Play(20);
  EXPECT_EQ(Defeat(13), (std::vector<int>{10, 10, 10, 10, 10, 10, 13, 13, 13, 13, 13, 13, 16}));
  EXPECT_EQ(Count(ink), 1 + 2);
  EXPECT_EQ(Play(20, "level: 3"), StatusCode::CANNOT_DO_NOW);
  EXPECT_EQ(Play(20, "level: 2"), StatusCode::SUCCESS);
}

TEST_F(Runs, ABossHuntPaysForTheBossAndEndsWithTheTimeOfTheDay) {
  StartWithMaps(R"(<Map ID="20" Mode="3" Type="TIME_LIMITED" Timer="60" TimeLimitedUnitDeadThreshold="3" MonsterID="1"
      BossID="9"> <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup> </Map>)",
                {{"Items", R"(<Item ID="8020"/>)"}});
  Play(20);
  for (auto [fallen, hasBoss, inkAfter] : {std::tuple(2, false, 0), {1, true, 0}, {1, false, 1}}) {
    Defeat(fallen);
    EXPECT_EQ(std::pair(Run().bossID != 0, Count(ink)), std::pair(hasBoss, int64_t(inkAfter)));
  }
  StopClock(wednesday + 61);
  Room().Update(0.2);
  EXPECT_FALSE(Run().IsPlaying());
  EXPECT_EQ(Play(20), StatusCode::CANNOT_DO_NOW);
}

TEST_F(Runs, WhoGivesUpATimedDungeonHasUsedItsTime) {
  StartWithMaps(R"(<Map ID="20" Mode="3" Type="TIME_LIMITED" Timer="60"/>)", {{"Items", R"(<Item ID="8020"/>)"}});
  Play(20);
  StopClock(wednesday + 7);
  Run().Lose();
  EXPECT_EQ(Ask<GetMapInfo>("map_ids: 20").maps(0).remained_seconds(), 53);
}

TEST_F(Runs, WhoSignsInAgainAfterATimedDungeonReadsThatItsTimeIsLeft) {
  StartWithMaps(R"(<Map ID="20" Mode="3" Type="TIME_LIMITED" Timer="60"/>)", {{"Items", R"(<Item ID="8020"/>)"}});
  Play(20);
  edge.reset();
  Pass(0.1);
  edge = EnterTown();
  EXPECT_EQ(edge->Await<Alert>().text(), "SentOut_TimeIsLeft");
}

TEST_F(Runs, AMissionOpensAsOftenAsItsGoalWasReached) {
  StartWithMaps(
      R"(<Map ID="20" Type="MISSION" AchievementIDs="5" MonsterID="1"/>)",
      {{"Achievements", R"(<Achievement ID="5" Tags="ACH_GOT_ITEM,ACCUMULATE,REPEAT" CompleteParam1="2"/>)"}});
  CountDeed(Me(), {Tag::ACH_GOT_ITEM, ink, 5});
  for (int entry : std::initializer_list<int>{StatusCode::SUCCESS, StatusCode::SUCCESS, StatusCode::CANNOT_DO_NOW})
    EXPECT_EQ(Play(20), entry);
}

TEST_F(Runs, AMissionThatTheServersCutShortOpensOnceMore) {
  StartWithMaps(
      R"(<Map ID="20" Type="MISSION" AchievementIDs="5" MonsterID="1"/>)",
      {{"Achievements", R"(<Achievement ID="5" Tags="ACH_GOT_ITEM,ACCUMULATE,REPEAT" CompleteParam1="2"/>)"}});
  CountDeed(Me(), {Tag::ACH_GOT_ITEM, ink, 2});
  ASSERT_EQ(Play(20), StatusCode::SUCCESS);
  edge.reset();
  Restart();
  edge = EnterTown();
  for (int entry : std::initializer_list<int>{StatusCode::SUCCESS, StatusCode::CANNOT_DO_NOW})
    EXPECT_EQ(Play(20), entry);
}

TEST_F(Runs, AMissionsOwnMapIsOpenWhileItRuns) {
  StartWithMaps(R"(<Map ID="20" Type="MISSION" MissionAchievementID="5" MonsterID="1"/>)",
                {{"Achievements", R"(<Achievement ID="5" Type="MISSION_EVENT"/>)"}});
  EXPECT_EQ(Play(20), StatusCode::CANNOT_DO_NOW);
  AchievementOf(Me(), 5).set_state(GoalState::DOING);
  EXPECT_EQ(Play(20), StatusCode::SUCCESS);
}

TEST_F(Runs, TheTutorialsMonstersPayForOneLesson) {
  StartWithMaps(R"(<Map ID="20" Type="TUTORIAL" MonsterID="1" BossID="9"/>)");
  edge->Ask<JoinRoom::Result>(Make<CreateRoom>("map_id: 20"));
  auto earn = [&](int unitID) {
    const int64_t before = Count(ItemIDs::COIN);
    edge->Send(Make<GameEventTriggered>(
        fmt::format("type: {} unit_data_id: {} cnt: 5", GameEventTypes::TUTORIAL_SPAWN_UNITS, unitID)));
    edge->Next([](auto&) { return false; }, 0.1);
    EXPECT_EQ(Defeat(99).size(), unitID == blot ? 5u : 1u);
    return Count(ItemIDs::COIN) - before;
  };
  for (int unitID : {blot, 9}) {
    EXPECT_GT(earn(unitID), 0);
    EXPECT_EQ(earn(unitID), 0);
  }
}

// Killed ones know only what was paid.
TEST_F(Runs, ServersThatStopOweNobodyAGame) {
  constexpr const char* raid = R"(
    <Map ID="20" Type="RAID_GOD" Ticket="2" RequiredTicketCnt="1" MaxWave="3" MonsterID="1" BossID="9">
      <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup> </Map>)";
  const struct {
    int fallen;
    bool areKilled;
    int tickets;
    const char* hears;
  } cases[] = {
      {0, false, 2, "SentOut_ServersStopped"}, {4, false, 1, "SentOut_Earned"}, {4, true, 2, "SentOut_ServersStopped"}};
  for (auto [fallen, areKilled, tickets, hears] : cases) {
    SCOPED_TRACE(fmt::format("{} {}", fallen, areKilled));
    StartWithMaps(raid);
    RecordOf(Me(), ticket).set_count(2);
    Me().Kept<TMailbox>().Clear();
    ASSERT_EQ(Play(20), StatusCode::SUCCESS);
    Defeat(fallen);
    EXPECT_EQ(Count(ticket), 1);
    servers->accounts.SaveNow();
    std::map<std::filesystem::path, std::string> left;
    for (const char* name : {"accounts.db", "accounts.db-wal"}) left[folder / name] = ReadTestFile(folder / name);
    edge.reset();
    world.reset();
    servers.reset();
    if (areKilled) {
      for (auto& [file, bytes] : left) WriteTestFile(file, bytes);
    }
    for (int start : {1, 2}) {
      Restart();
      edge = EnterTown();
      EXPECT_EQ(Count(ticket), tickets) << start;
      EXPECT_EQ(Me().Kept<TMailbox>().mails_size(), tickets == 1) << start;
      if (start == 1) EXPECT_EQ(edge->Await<Alert>().text(), hears);
    }
  }
}

TEST_F(Runs, BehindTheMirrorEverySixthDefeatPaysForHalfTheTime) {
  StartWithMaps(
      R"(<Map ID="20" Mode="10" Type="TIME_LIMITED_REALM" Timer="60" RequiredScore="6" MonsterID="1" BossID="9">
      <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup> </Map>)",
      {{"Items", R"(<Item ID="8020"/>)"}});
  Play(20);
  for (auto [fallen, seconds, inkAfter] : {std::tuple(6, 60, 0), {1, 30, 1}, {4, 30, 1}, {1, 30, 2}, {6, 30, 3}}) {
    Defeat(fallen);
    EXPECT_EQ(std::pair(Room().record->timer(), Count(ink)), std::pair(float(seconds), int64_t(inkAfter)));
  }
}

TEST_F(Runs, ARealmsBossComesUntilItsGoalIsReachedAndItsStageCounts) {
  StartWithMaps(R"(<Map ID="20" Mode="9" Type="REALM" Stage="3" RequiredScore="6" DisableScoreAchievementIDs="5"
      MonsterID="1" BossID="9" ConquerAchievementID="6"/>)",
                {{"Achievements", R"(<Achievement ID="5"/> <Achievement ID="6" Tags="ACH_WIN" Param1="20"/>)"}});
  for (bool isReached : {false, true}) {
    if (isReached) AchievementOf(Me(), 5).set_state(GoalState::COMPLETED);
    Play(20);
    Defeat(6);
    EXPECT_EQ(Run().bossID == 0, isReached);
    if (!isReached) Run().Win();
  }
  EXPECT_EQ(StateOfGoal(Me(), 6), GoalState::GOT_REWARD) << "there is none to take";
  EXPECT_EQ(ScoreOf(Me(), RankingIDs::REALM_STAGE_WITH_TIMESTAMP).value_or(0) >> 31, 3);
}

TEST_F(Runs, AClanConquersItsMapOnceAndOnlyByItsMembers) {
  StartWithMaps(
      R"(<Map ID="20" Type="CLAN" FieldLevel="10" ClanvarID="4" ClanvarClearAmount="2" MaxWave="2" MonsterID="1"
      BossID="9"> <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup> </Map>)");
  KeptClan& clan = FoundClan(Me(), {});
  Play(20);
  EXPECT_EQ(Defeat(99), (std::vector<int>{10, 10, 10, 10, 11, 11, 11, 11, 10}));
  for (bool isMember : {false, true}) {
    EXPECT_EQ(Play(20), StatusCode::SUCCESS);
    if (!isMember) Dismiss(Me());
    Defeat(99);
    if (!isMember) Enrol(Me(), clan);
  }
  EXPECT_EQ(Count(ink), 3) << "who has left the clan in the fight is paid too";
  EXPECT_EQ(Play(20), StatusCode::CANNOT_DO_NOW) << "it is conquered";
  for (auto [daysLater, status] : {std::pair(1, int(StatusCode::CANNOT_DO_NOW)), {5, int(StatusCode::SUCCESS)}}) {
    StopClock(wednesday + daysLater * day);
    for (int i = 0; i < 3; i++) AdvanceClock(0.5), servers->Turn();
    EXPECT_EQ(Play(20), status) << "until Monday: " << daysLater;
  }
}

TEST_F(Runs, PassesAndPurchasesAddMinutesToTheTimeOfADay) {
  constexpr int pass = 4, tenMinutes = ItemIDs::UTILITY_ADD_TIME_LIMITED_TIMER;
  StartWithMaps(R"(<Map ID="20" Mode="3" Type="TIME_LIMITED" Timer="60"/>)",
                {{"Items", R"(<Item ID="4" Tags="BONUS_TIME_LIMITED_MINUTES" Minutes="2"/>
                              <Item ID="8020" Buyable="true" Minutes="10" CashPrice="1" DailyLimit="2"/>)"}});
  auto left = [&] { return Ask<GetMapInfo>("map_ids: 20").maps(0).remained_seconds(); };
  EXPECT_EQ(left(), 60);
  Give(Me(), pass);
  EXPECT_EQ(left(), 60 + 120);
  Ask<BuyCashItem>("item_id: {} cnt: 2", tenMinutes);
  EXPECT_EQ(left(), 60 + 120 + 1200);
}

TEST_F(Runs, TheAltarsRaidPaysWhoHasHitHardEnough) {
  StartWithMaps(R"(<Map ID="10" Type="DUNGEON" World="1"/> <Map ID="11" Type="DUNGEON" World="2"/>
    <Map ID="20" Type="FALLEN" World="1" ScoreThreshold="3" Timer="60" BossID="9">
      <AddItemGroup ID="1" Win="false" Score="5"> <AddItem ID="3"/> </AddItemGroup>
      <AddItemGroup ID="2" Win="true"> <AddItem ID="3" Count="100"/> </AddItemGroup> </Map>)");
  double now = wednesday;
  for (auto [damage, inkAfter] : {std::pair(4, 0), {5, 1}}) {
    for (auto [fieldID, defeated] : {std::pair(11, 3), {10, 2}, {10, 1}}) {
      StopClock(now += 31);
      EXPECT_EQ(Play(20), StatusCode::CANNOT_DO_NOW) << "the altar is not full";
      CountDeed(Me(), {Tag::ACH_DEFEAT_MONSTER, blot, defeated, fieldID});
    }
    StopClock(now += 31);
    EXPECT_EQ(Play(20), StatusCode::SUCCESS);
    Run().HandleHit(Player().Unit(), *Room().Find(Run().bossID), damage);
    Run().Lose();
    EXPECT_EQ(Count(ink), inkAfter) << damage;
  }
}

TEST_F(Runs, AGameStandsStillWhileNobodyIsThereButForARankedClock) {
  StartWithMaps(R"(<Map ID="20" Type="RAID_GOD" Timer="100" MaxPlayers="4" BossID="9"/>
    <Map ID="30" Type="RAID_GOD" Timer="100" MaxPlayers="4" BossID="9" RankingID="5"/>)");
  for (auto [mapID, left] : {std::pair(20, 100), {30, 70}}) {
    SCOPED_TRACE(mapID);
    edge->Ask<JoinRoom::Result>(Make<CreateRoom>(fmt::format("map_id: {} name: 'SINGLE'", mapID)));
    Run().Start();
    Room().Update(4);
    const EdgeRoom* room = &Room();
    Room().Lose(Player());
    AdvanceClock(30);
    edge = EnterTown();
    ASSERT_EQ(&Room(), room);
    EXPECT_NEAR(Room().record->timer_until_at() - Utility::GetSystemTime(), left, 1);
  }
  Room().Lose(Player());
  AdvanceClock(601);
  servers->Turn();
  edge = EnterTown();
  EXPECT_EQ(edge->Await<Alert>().text(), "SentOut_TooLate");
}

TEST_F(Runs, WhoPutsThePhoneAwayBeforeTheEndComesBackToTheResult) {
  StartWithMaps(R"(<Map ID="20" Type="RAID_GOD" BossID="9"/>)");
  Play(20);
  Defeat(1);
  Pass(70);  // no ping is answered
  edge = EnterTown();
  EXPECT_EQ(Room().place.mapID, 20);
}

TEST_F(Runs, AWorldThatWasOpenedForTheWeekClosesForThoseWhoAreThereAndWhoComeBack) {
  StartWithMaps(R"(<Map ID="20" Mode="1" Type="DUNGEON" World="1" Ticket="2" RequiredTicketCnt="1"/>)");
  for (bool staysThere : {true, false}) {
    SCOPED_TRACE(staysThere);
    Give(Me(), ticket);
    EXPECT_LT(edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20")).status(), StatusCode::SUCCESS);
    Ask<UseCashItem>("item_data_id: 2 param1: 20 cnt: 1");
    edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
    ASSERT_EQ(Room().place.mapID, 20);
    if (!staysThere) edge.reset(), servers->Turn();
    AdvanceClock(7 * day);
    servers->Turn();
    if (!staysThere) edge = EnterTown();
    EXPECT_EQ(edge->Await<Alert>().text(), "SentOut_WorldClosed");
    EXPECT_EQ(Room().place.mapID, MapIDs::LOBBY);
  }
}

TEST_F(Runs, PlacesOfEveryKindKeepTheirPlayers) {
  StartWithMaps(R"(<Map ID="20" Mode="1004" Type="LOBBY"/> <Map ID="21" Mode="1" Type="PLAZA"/>)");
  for (int mapID : {20, 21}) {
    edge->Ask<JoinRoom::Result>(Make<JoinRoom>(fmt::format("map_id: {}", mapID)));
    edge.reset();
    servers->Turn();
    edge = EnterTown();
    EXPECT_EQ(Room().place.mapID, mapID);
  }
}

TEST_F(Runs, NobodyPlaysOnBesideAGameThatIsHeld) {
  StartWithMaps(R"(<Map ID="20" Type="MOONLIGHT" MaxPlayers="1" MonsterID="1"> <Wave Floor="1"/> </Map>)");
  Play(20, "wave: 1");
  const EdgeRoom* held = &Room();
  edge = std::make_unique<Visitor>(*servers, servers->options.edgePort);
  edge->Ask<LoginEdge::Result>(Make<LoginEdge>("sns_id: 'somebody' chain_id: 1 silent: true"));
  ASSERT_EQ(&Room(), held) << "although the client wants to stay where it is";
  Play(20, "wave: 1");
  EXPECT_FALSE(servers->rooms.FindAwaiting(Me().Player().id()));
}

TEST_F(Runs, WhoComesLaterPaysTooAndTheBossIsAsStrongAsThoseWhoAreThere) {
  StartWithMaps(R"(<Map ID="10" Type="DUNGEON" World="1"/>
    <Map ID="20" Type="FALLEN" World="1" ScoreThreshold="1" Timer="60" Ticket="2" MaxPlayers="4" BossID="9"/>)");
  Account& late = servers->accounts.Create("late", 1);
  auto latesEdge = EnterTown("late");
  for (Account* one : {&Me(), &late}) Give(*one, ticket, 3);
  CountDeed(Me(), {Tag::ACH_DEFEAT_MONSTER, blot, 1, 10});
  StopClock(wednesday + 31);
  Play(20);
  const network::TUnit& boss = *Room().Find(Run().bossID)->record;
  const int64_t alone = boss.max_hp();
  Run().AllFell();
  EXPECT_TRUE(Run().IsPlaying()) << "others are on their way";
  latesEdge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  EXPECT_EQ(Room().Players().size(), 2u);
  EXPECT_EQ(std::pair(Count(ticket), CountOf(late, ticket)), std::pair(2L, 2L));
  EXPECT_EQ(std::pair(boss.hp(), boss.max_hp()), std::pair(2 * alone, 2 * alone));
  Run().HandleHit(Player().Unit(), *Room().Find(Run().bossID), alone);
  Room().Leave(*servers->rooms.FindPlayer(late.Player().id()));
  EXPECT_EQ(Run().Result(), 50) << "as much as before";
  EXPECT_EQ(std::pair(boss.hp(), boss.max_hp()), std::pair(alone, alone));
}

}  // namespace
