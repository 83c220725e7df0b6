// However one comes back, everything is as it was. ./play tour asks the same after each of its roads.
#include "game/autoplay/Roads.h"
#include "tests/Playing.h"

class ComingBack : public testing::TestWithParam<const char*> {};

TEST_P(ComingBack, FindsTheAccountAsItWasLeft) { EXPECT_NO_THROW(PlayRoad(GetParam())); }

INSTANTIATE_TEST_SUITE_P(After, ComingBack, testing::Values("GearFromTheHunt", "Mail", "Missions"));
