// What the games of events pay, by a few rows.
#include "WorldFixture.h"
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "server/model/Scores.h"
#include "server/world/events/Events.h"

using namespace network;

namespace {

constexpr int ink = 2, oil = 3, silk = 4, points = 5;

struct EventGames : WorldFixture {
  void StartEventWith(const std::string& rows, const std::string& maps = "") {
    StartWithTables({{"Items", R"(<Item ID="2"/> <Item ID="3"/> <Item ID="4"/> <Item ID="50"/>
      <Item ID="5" EventID="50" Tags="CLIENT_EVENT_POINT" RequiredEXP="4,100" MaxLevel="9"/>)" +
                                   rows},
                     {"Maps", maps}});
  }
  std::vector<int64_t> Won() { return {Count(ink), Count(oil), Count(silk), Count(points)}; }
};

TEST_F(EventGames, TheDiceBoardPaysItsCellsItsLapsAndAFullGauge) {
  constexpr int board = 60, one = 61, two = 62;
  StartEventWith(R"(
    <Item ID="60" Type="GAME_BOARD" EventID="50">
      <AddItemGroup ID="0"> <AddItem ID="2" Count="3"/> </AddItemGroup>
      <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup>
      <AddItemGroup ID="2"> <AddItem ID="-40" Count="2"/> </AddItemGroup>
      <AddItemGroup ID="3"> <AddItem ID="60" Count="100"/> </AddItemGroup>
      <AddItemGroup ID="4"> <AddItem ID="4" Count="5"/> </AddItemGroup> </Item>
    <Item ID="-40"/> <Item ID="61" ParentID="60" Param2="1" Param3="1"/> <Item ID="62" ParentID="60" Param2="2" Param3="2"/>)");
  for (int die : {one, two}) Give(Me(), die, 9);
  const struct {
    int die, cell;
    std::vector<int64_t> won;
  } rolls[] = {{one, 1, {0, 1, 0, 1}},
               {one, 4, {0, 1, 5, 4}},  // by the cell that leads on
               {one, 0, {3, 1, 5, 5}},  // a lap
               {one, 1, {3, 2, 5, 6}},
               {two, 3, {3, 2, 5, 8}}};
  for (auto& [die, cell, won] : rolls) {
    EXPECT_EQ(Ask<UseCashItem>("item_data_id: 60 param1: {}", die).status(), StatusCode::SUCCESS);
    EXPECT_EQ(RecordOf(Me(), board).count(), cell);
    EXPECT_EQ(Won(), won);
    EXPECT_EQ(RecordOf(Me(), points).level(), won[3] < 4 ? 1 : 2);
  }
  Ask<UseCashItem>("item_data_id: 60 param1: 61");
  const int times = RecordOf(Me(), -40).param2();
  EXPECT_GE(times, 2) << "the gauge was full";
  EXPECT_EQ(Won(), (std::vector<int64_t>{3 + 3 * times, times == 3 ? 2 + 3 : 2, 5, 8 + times}));
  EXPECT_EQ(RecordOf(Me(), board).param1(), 0);
  EXPECT_EQ(RecordOf(Me(), points).level(), 2);
}

TEST_F(EventGames, OneCardOfADeckWinsAndEachIsTurnedOnce) {
  StartEventWith(R"(<Item ID="70" Type="RECIPE" Tags="LOTTERY" EventID="50" Size="3"> <MaterialItem ID="71"/>
      <AddItemGroup ID="1" Param1="1"> <AddItem ID="3"/> </AddItemGroup>
      <AddItemGroup ID="2" Param1="10"> <AddItem ID="4" Count="7"/> </AddItemGroup> </Item> <Item ID="71"/>)");
  Give(Me(), 71, 99);
  auto turn = [&](int card) { return Ask<CreateItem>("item_data_id: 70 param1: {}", card).status(); };
  EXPECT_EQ(turn(4), StatusCode::BAD_REQUEST);
  int64_t losing = 0, decks = 0;
  while (decks < 9) {
    for (int card = 1; card <= 3; card++) {
      EXPECT_EQ(turn(card), StatusCode::SUCCESS);
      if (RecordOf(Me(), 70).param2() == 0) break;
      losing++;
      EXPECT_EQ(turn(card), StatusCode::BAD_REQUEST);
    }
    decks++;
    EXPECT_EQ(Won(), (std::vector<int64_t>{0, losing, 7 * decks, losing + 10 * decks}));
  }
  EXPECT_GT(losing, 0);
}

TEST_F(EventGames, AFieldPaysByTheSizeOfItsCropOnceThatIsRipe) {
  constexpr int field = 80, seed = 81, dung = 82, carrot = 83;
  StartEventWith(R"(<Item ID="80" Type="FARM" EventID="50" InitialOpen="true"/>
    <Item ID="84" Type="FARM" EventID="50" InitialOpen="false"/>
    <Item ID="81" Tags="SEED" Minutes="10"> <AddItemGroup ID="1">
      <AddItem ID="83" MinSize="60" MaxSize="60" Group="1" Weight="1"/> </AddItemGroup> </Item>
    <Item ID="82" Tags="FERTILIZER" Minutes="4"/>
    <Item ID="83" Type="PLANT" EventID="50" SizeThreshold="60" PlantRewardItemID="2,3" PlantRewardItemCount="1,5"
        PlantRewardPoint="3,9"/>)");
  Give(Me(), seed);
  Give(Me(), dung, 2);
  auto use = [&](int what, int count = 1) {
    return Ask<UseCashItem>("item_data_id: 80 target_item_id: {} cnt: {}", what ? RecordOf(Me(), what).id() : 0, count)
        .status();
  };
  EXPECT_EQ(use(seed), StatusCode::SUCCESS);
  StopClock(wednesday + 60);
  EXPECT_EQ(use(0), StatusCode::CANNOT_DO_NOW);
  EXPECT_EQ(use(dung, 2), StatusCode::SUCCESS);
  StopClock(wednesday + 3 * 60);
  EXPECT_EQ(use(0), StatusCode::SUCCESS);
  EXPECT_EQ(Won(), (std::vector<int64_t>{0, 5, 0, 9}));
  EXPECT_EQ(std::tuple(Count(carrot), Count(field), Count(84)), std::tuple(1, 1, 0));
  Give(Me(), seed);
  for (auto [days, answer] : {std::pair(4, StatusCode::CANNOT_DO_NOW), {5, StatusCode::SUCCESS}}) {
    StopClock(wednesday + days * day);
    EXPECT_EQ(use(seed), answer) << "nobody sows on Sundays";
  }
}

TEST_F(EventGames, ACatchIsHeldAsOftenAsRodAndCharmsAllow) {
  constexpr int worm = 90, pearl = 91, charm = 92, roach = 94, carp = 95, gotAway = 0;
  StartEventWith(
      R"(<Item ID="90" Tags="BAIT"/> <Item ID="91" Tags="BAIT,PREMIUM"/> <Item ID="92" Tags="BONUS_FISH_UPGRADE"/>
      <Item ID="-34" EventID="50" EventItemID="93,97"/>
      <Item ID="97" InitGrade="2" InitGradeWeight="1"/>
      <Item ID="93" InitGrade="1" InitGradeWeight="1" UpgradeCount="2" UpgradeProbPercent="100,0"/>
      <Item ID="94" Type="FISH" EventID="50"/> <Item ID="95" Type="FISH" EventID="50"/>)",
      R"(<Map ID="10000" Mode="1004">
      <AddItemGroup ID="1"> <AddItem ID="94" Group="1" Weight="1"/> </AddItemGroup>
      <AddItemGroup ID="2"> <AddItem ID="95" Group="1" Weight="1"/> </AddItemGroup> </Map>)");
  auto edge = EnterTown();
  auto tell = [&](int type, int baitID = 0) {
    edge->Send(Make<GameEventTriggered>(fmt::format("type: {} ticket_item_data_id: {}", type, baitID)));
    return edge->Await<GameEventTriggered>();
  };
  for (int bait : {worm, pearl}) Give(Me(), bait, 9);
  const struct {
    int bait, holds, caught;
    bool hasCharm;
  } casts[] = {{worm, 0, roach, false},    {worm, 1, carp, false}, {worm, 2, gotAway, false}, {pearl, 2, carp, false},
               {pearl, 3, gotAway, false}, {pearl, 3, carp, true}, {pearl, 4, gotAway, true}};
  for (auto [bait, holds, caught, hasCharm] : casts) {
    if (hasCharm && Count(charm) == 0) Give(Me(), charm);
    tell(GameEventTypes::EVENT_FISH_ACTION_START, bait);
    for (int i = 0; i < holds; i++) tell(GameEventTypes::EVENT_FISH_ACTION_UPGRADE);
    const auto landed = tell(GameEventTypes::EVENT_FISH_ACTION_SUCCESS);
    EXPECT_EQ(landed.items().empty() ? gotAway : landed.items(0).data_id(), caught) << bait << holds;
  }
  RecordOf(Me(), ItemIDs::FISH_POINT).set_level(2);  // who is better gets a better rod
  tell(GameEventTypes::EVENT_FISH_ACTION_START, worm);
  EXPECT_EQ(tell(GameEventTypes::EVENT_FISH_ACTION_SUCCESS).items(0).data_id(), carp);
  EXPECT_TRUE(tell(GameEventTypes::EVENT_FISH_ACTION_SUCCESS).items().empty()) << "it is landed already";
}

TEST_F(EventGames, TheLargestCatchIsKeptAndItsPointsCountOnTheBoardOfTheEvent) {
  constexpr int carp = 95, board = 555;
  StartEventWith(R"(<Item ID="95" Type="FISH" EventID="50" SizeThreshold="60" FishRewardPoint="3,9"/>
      <Item ID="96" Type="RANKING" EventID="50" RankingID="555"/>
      <Item ID="40"> <AddItem ID="95" Group="1" Weight="1" MinSize="40"/> </Item>
      <Item ID="60"> <AddItem ID="95" Group="1" Weight="1" MinSize="60"/> </Item>)");
  for (int size : {40, 60, 40}) {
    Gather(Me(), RowOf(size).addItems);
    EXPECT_EQ(RecordOf(Me(), carp).param2(), size);
  }
  EXPECT_EQ(RecordOf(Me(), carp).param1(), 60);
  EXPECT_EQ(ScoreOf(Me(), board), 3 + 9 + 3);
  AddEventPoints(Me(), RowOf(50), 100'000);
  EXPECT_EQ(RecordOf(Me(), points).level(), 9) << "which is the last";
}

}  // namespace
