// What the tickets of maps buy without playing.
#include "WorldFixture.h"
#include "data/ResourceMap.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/social.pb.h"
#include "server/model/Maps.h"

using namespace network;

namespace {

constexpr int ticket = 2, ink = 3, oil = 4;

struct Tickets : WorldFixture {
  int Use(int mapID, int count) {
    return Ask<UseCashItem>("item_data_id: 2 param1: {} cnt: {}", mapID, count).status();
  }
};

TEST_F(Tickets, ASkipPaysTheBestResultForEachRun) {
  StartWithTables({{"Items", R"(<Item ID="2" Type="TICKET"/> <Item ID="3"/> <Item ID="4"/>)"},
                   {"Maps", R"(<Map ID="7" Type="RAID_GOD" MaxWave="5" Ticket="2" RequiredTicketCnt="2" EventID="5">
                        <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup>
                        <AddItemGroup ID="3"> <AddItem ID="4" Count="5"/> </AddItemGroup> </Map>)"},
                   {"GameData", R"(<IntArray Key="BonusMapRewardEventIDs">5,5,5,5,5,5,5</IntArray>
                        <IntArray Key="BonusMapRewardMultipliers">2,2,2,2,2,2,2</IntArray>)"}});
  Give(Me(), ticket, 9);
  EXPECT_NE(Use(7, 2), StatusCode::SUCCESS);
  for (int reached : {4, 1}) KeepBestResult(Me(), *ResourceMap::Get(7), reached);
  EXPECT_EQ(Use(7, 3), StatusCode::BAD_REQUEST) << "that is one run and a half";
  EXPECT_EQ(Use(7, 6), StatusCode::SUCCESS);
  EXPECT_EQ(std::tuple(Count(ticket), Count(ink), Count(oil)), std::tuple(3, 0, 3 * 5 * 2))
      << "on its day it pays double";
}

TEST_F(Tickets, AConquestIsSkippedOnlyInItsWeek) {
  StartWithTables({{"Items", R"(<Item ID="2" Type="TICKET"/> <Item ID="3"/>)"},
                   {"Maps", R"(<Map ID="40" Type="RANK_CONQUER" Tags="MAIN" Group="4" Grade="1"/>
                        <Map ID="41" Type="RANK_CONQUER" Group="4" Ticket="2" RequiredTicketCnt="1">
                          <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup> </Map>
                        <Map ID="50" Type="RANK_CONQUER" Tags="MAIN" Group="5" Grade="2"/>
                        <Map ID="51" Type="RANK_CONQUER" Group="5" Ticket="2" RequiredTicketCnt="1">
                          <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup> </Map>)"},
                   {"GameData", R"(<IntArray Key="RankConquerMapCount">1,0</IntArray>)"}});
  Give(Me(), ticket, 9);
  for (int mapID : {41, 51}) KeepBestResult(Me(), *ResourceMap::Get(mapID), 1);
  EXPECT_EQ(Use(41, 1), StatusCode::SUCCESS);
  EXPECT_EQ(Use(51, 1), StatusCode::CANNOT_DO_NOW);
}

TEST_F(Tickets, TheTowersChestIsThatOfTheNextFloorWithTheBonusInEach) {
  constexpr int pass = 5;
  StartWithTables({{"Items", R"(<Item ID="2" Type="TICKET"/> <Item ID="3"/> <Item ID="4"/>
                        <Item ID="5" Tags="BONUS_MOONLIGHT" BonusPercent="50"/>)"},
                   {"Maps", R"(<Map ID="8" Type="MOONLIGHT" Ticket="2"> <Wave Floor="1"/> <Wave Floor="2" BoxCost="3"/>
                        <AddItemGroup ID="1000001"> <AddItem ID="3"/> </AddItemGroup>
                        <AddItemGroup ID="1000002"> <AddItem ID="4" Count="3"/> </AddItemGroup> </Map>)"}});
  Give(Me(), ticket, 9);
  EXPECT_EQ(Use(8, 1), StatusCode::CANNOT_DO_NOW) << "no floor is cleared";
  RecordOf(Me(), ticket).set_param1(1);
  Give(Me(), pass);
  EXPECT_EQ(Use(8, 2), StatusCode::SUCCESS);
  EXPECT_EQ(std::tuple(Count(ticket), Count(ink), Count(oil)), std::tuple(3, 0, 2 * 4));
}

TEST_F(Tickets, AWorldIsOpenedForTheWeek) {
  StartWithTables({{"Items", R"(<Item ID="2" Type="TICKET"/>)"},
                   {"Maps", R"(<Map ID="9" Type="DUNGEON" World="1" Ticket="2" RequiredTicketCnt="4"/>)"}});
  Give(Me(), ticket, 9);
  const ResourceMap& map = *ResourceMap::Get(9);
  EXPECT_FALSE(IsWorldOpen(Me(), map));
  EXPECT_EQ(Use(9, 3), StatusCode::NOT_ENOUGH_TICKET);
  for (int i = 0; i < 2; i++) EXPECT_EQ(Use(9, 4), StatusCode::SUCCESS);
  EXPECT_EQ(Count(ticket), 5) << "paid once";
  EXPECT_TRUE(IsWorldOpen(Me(), map));
  StopClock(wednesday + 7 * day);
  EXPECT_FALSE(IsWorldOpen(Me(), map));
}

TEST_F(Tickets, ThoseThatComeBackToAFullBagWaitInTheMailUpToTheirLimit) {
  StartWithTables({{"Items", R"(<Item ID="-6" Param1="1"/> <Item ID="3" Type="MATERIAL" Tags="INVENTORY_ITEM"/>
                        <Item ID="2" Type="TICKET" Tags="INVENTORY_ITEM" MaxCount="5"/>)"},
                   {"Maps", R"(<Map ID="7" Ticket="2"/>)"}});
  while (Count(ticket) > 0) Pay(Me(), ticket, 1);
  Give(Me(), ink);
  for (int days : {1, 2, 3}) {
    StopClock(wednesday + days * day);
    Restart();
  }
  int waiting = 0;
  const GetMailbox::Result mailbox = Ask<GetMailbox>("");
  for (const TMail& mail : mailbox.mails()) waiting += mail.item().count();
  EXPECT_EQ(std::pair(waiting, Count(ticket)), std::pair(5, int64_t(0)));
}

}  // namespace
