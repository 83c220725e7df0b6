// However one comes back, everything is as it was. ./play tour asks the same after each of its roads.
#include "game/autoplay/ComingBack.h"

#include "core/RoomMode.h"
#include "game/autoplay/Roads.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "server/edge/focus.pb.h"
#include "tests/Playing.h"

class ComingBack : public testing::TestWithParam<const char*> {};

TEST_P(ComingBack, FindsTheAccountAsItWasLeft) { EXPECT_NO_THROW(PlayRoad(GetParam())); }

INSTANTIATE_TEST_SUITE_P(After, ComingBack, testing::Values("GearFromTheHunt", "Mail", "Missions"));

// Each road ends its games, so that none of them shows this.
TEST(PaidGame, IsGivenBackByNewServers) {
  Session game;
  const int64_t tickets = Owned(raidTicket);
  GoTo(kilnLord);
  WaitForState(RoomState::PLAYING);
  EXPECT_EQ(Owned(raidTicket), tickets - 1);
  EXPECT_NO_THROW(ExpectSameAfterComingBack());
}

// Whoever was away has neither lost nor earned anything meanwhile, whatever was under way.
class BeingAway : public testing::TestWithParam<double> {};

TEST_P(BeingAway, CostsAndBringsNothing) {
  constexpr int plaza = 2900001;
  {
    Session game({.map = reedBank});
    TapOn("Panel_FocusHunt");
    TapOn("Popup_FocusHunt/Enable");
    Sees("Panel_FocusHunt/On");
    EXPECT_NO_THROW(ExpectSameAfterBeingAway(GetParam()));
    EXPECT_FALSE(MyAccount().Kept<network::TFocusHunt>().is_on()) << "it is held for ten minutes";
  }
  Session game({.map = plaza});
  Pass(70);
  EXPECT_NO_THROW(ExpectSameAfterBeingAway(GetParam()));
}

INSTANTIATE_TEST_SUITE_P(For, BeingAway, testing::Values(oneHour, oneDay, 30 * oneDay));
