// No row of a table ends the game or freezes it. ./play --spoiled --from all asks the same of every screen, with more
// seeds.
#include <gmock/gmock.h>

#include "game/autoplay/SpoiledTables.h"
#include "tests/Playing.h"

class SpoiledTables : public testing::TestWithParam<const char*> {};

TEST_P(SpoiledTables, LeaveTheGameRunning) {
  Session game;
  for (int seed : {1, 2}) EXPECT_THAT(TrySpoiledTables(GetParam(), seed), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Beside, SpoiledTables,
                         testing::Values("Popup_Stats", "Popup_Shop", "Popup_Board_F", "Popup_RecommendShopItem"));
