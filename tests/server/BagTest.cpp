// What is used from the bag several at a time.
#include "WorldFixture.h"

using namespace network;

namespace {

using BagServer = WorldFixture;

TEST_F(BagServer, BoxesAndPotionsGiveAndCostAsMuchAsWasAskedFor) {
  constexpr int ink = 2;
  StartWith(R"(<Item ID="2"/> <Item ID="3" Tags="INVENTORY_ITEM"> <AddItem ID="2"/> </Item>
    <Item ID="4" Type="POTION"> <AddItem ID="2"/> </Item>)");
  for (int kind : {3, 4}) {
    const int64_t before = Count(ink);
    Give(Me(), kind, 5);
    Ask<UseCashItem>("item_id: {} cnt: 3", RecordOf(Me(), kind).id());
    EXPECT_EQ(std::pair(Count(kind), Count(ink) - before), std::pair(2L, 3L)) << kind;
  }
}

}  // namespace
