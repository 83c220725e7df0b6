// What comes into the bag, and what is used from it.
#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/messages/items/using.pb.h"
#include "server/model/Bag.h"
#include "server/model/Goals.h"

using namespace network;

namespace {

using BagServer = WorldFixture;

// A box and a potion each give one ink. After 3 of 5 are used, 2 are left and 3 ink have come.
TEST_F(BagServer, BoxesAndPotionsGiveAndCostAsMuchAsWasAskedFor) {
  constexpr int ink = 2;
  StartWith(R"(<Item ID="2"/> <Item ID="3" Tags="INVENTORY_ITEM"> <AddItem ID="2"/> </Item>
    <Item ID="4" Type="POTION"> <AddItem ID="2"/> </Item>)");
  for (int kind : {3, 4}) {
    // Ink from the first kind is still in the bag when the second is tried, so only the difference
    // counts.
    const int64_t before = Count(ink);
    Give(Me(), kind, 5);
    // The request names the id of the record in the bag, not that of its row.
    Ask<UseCashItem>("item_id: {} cnt: 3", RecordOf(Me(), kind).id());
    EXPECT_EQ(std::pair(Count(kind), Count(ink) - before), std::pair(2L, 3L)) << kind;
    Give(Me(), kind, 20'000);
    Ask<UseCashItem>("item_id: {} cnt: 20000", RecordOf(Me(), kind).id());
    // Does not say how many were opened, only that none got lost: 5 and 20'000 were given, and
    // each is either still there or has become one ink.
    EXPECT_EQ(Count(kind) + Count(ink) - before, 20'005) << "also when it is more than can be opened at once";
  }
}

// A BonusPercent of 100 makes two of one, and as robes do not stack, each is a gift of its own,
// with level 4 and an end two days on. Half a day after that end they no longer count.
TEST_F(BagServer, ALineSaysHowManyComeOfWhichLevelAndForHowLong) {
  constexpr int robe = 3;
  StartWith(R"(<Item ID="9"> <AddItem ID="3" BonusPercent="100" Level="4" Days="2"/> </Item>
    <Item ID="3" Type="BODY" Tags="UNSTACKABLE_ITEM"/>)");
  const Gifts given = Give(Me(), RowOf(9).addItems);
  ASSERT_EQ(given.size(), 2);
  EXPECT_EQ(given[0].level(), 4);
  EXPECT_NEAR(given[0].until_at(), wednesday + 2 * day, 2);
  StopClock(wednesday + 2.5 * day);
  EXPECT_EQ(Count(robe), 0);
}

// The third piece is dropped without a failure, as MaxCount is 2, and HasRoom then says no for
// another.
TEST_F(BagServer, OfPiecesOneHasAsManyAsTheirRowSays) {
  constexpr int tama = 2;
  StartWith(R"(<Item ID="2" Tags="UNSTACKABLE_ITEM" MaxCount="2"/>)");
  Give(Me(), tama, 3);
  EXPECT_EQ(Count(tama), 2);
  EXPECT_FALSE(HasRoom(Me(), RowOf(tama))) << "a hunt leaves it behind";
}

// Each kind is given twice, first without an end and then for one day. The second gift must not
// put an end to the first, and must not count as new again.
TEST_F(BagServer, WhatIsThereForGoodStaysAndIsNewOnlyOnce) {
  constexpr int moth = 20, character = 11, newPet = 1, newCharacter = 2;
  // CompleteParam1 is 9, so the goals stay open and their param1 can be read as a plain count: 1,
  // not 2.
  StartWith(R"(<Item ID="20" Type="PET" Grade="1"/> <Item ID="11" Type="AVATAR" ParentID="11"/>)",
            R"(<Achievement ID="1" Tags="ACH_GOT_NEW_PET" CompleteParam1="9"/>
    <Achievement ID="2" Tags="ACH_GOT_NEW_AVATAR" CompleteParam1="9"/>)");
  for (int kind : {moth, character}) {
    Give(Me(), kind);
    Give(Me(), Make<TItem>(fmt::format("data_id: {} count: 1 days: 1", kind)));
    EXPECT_EQ(RecordOf(Me(), kind).until_at(), 0);
  }
  for (int goal : {newPet, newCharacter}) EXPECT_EQ(AchievementOf(Me(), goal).param1(), 1) << goal;
}

// 1000 is far more than the table of three entries can take. The player stops at level 3 with 2
// points, one for each step up.
TEST_F(BagServer, ExperienceForSeveralLevelsBringsAPointForEachAndEndsAtTheLast) {
  StartWithTables({{"Items", R"(<Item ID="-4"/>)"}, {"GameData", R"(<LongArray Key="EXPs">10,20,30</LongArray>)"}});
  Give(Me(), ItemIDs::EXP, 1000);
  EXPECT_EQ(Me().Player().public_().level(), 3);
  EXPECT_EQ(Count(ItemIDs::LEVEL_POINT), 2);
  EXPECT_EQ(Me().Player().private_().exp(), 30) << "more than that is lost";
  EXPECT_EQ(Me().Player().private_().max_exp(), 0) << "no other level follows";
}

}  // namespace
