#include <gtest/gtest.h>

#include "../shell/ShellTest.h"
#include "data/ResourceMap.h"
#include "world/MapNavigator.h"

namespace {

int Next(int map) { return GetNeighbourMap(*ResourceMap::Get(map), false)->id; }
int Previous(int map) { return GetNeighbourMap(*ResourceMap::Get(map), true)->id; }

}  // namespace

// From the town through all fields and back.
TEST_F(ShellTest, WaysLeadFromMapToMap) {
  constexpr int town = 10000;
  LoadTables({{"Maps", R"(<Map ID="10000" Type="LOBBY" Group="10000" Tags="MAIN"/>
                          <Map ID="201" Type="DUNGEON" Group="20201" Tags="MAIN"/>
                          <Map ID="202" Type="DUNGEON" Group="20201"/>
                          <Map ID="203" Type="TIME_LIMITED" Group="20201"/>
                          <Map ID="301" Type="DUNGEON" Group="20301" Tags="MAIN,HARD"/>
                          <Map ID="302" Type="DUNGEON" Group="20301" Tags="HARD"/>)"}});
  EXPECT_EQ(Next(town), 201);
  EXPECT_EQ(Next(201), 202);
  EXPECT_EQ(Next(202), 301);
  EXPECT_EQ(Next(302), town);
  EXPECT_EQ(Previous(302), 301);
  EXPECT_EQ(Previous(301), town);  // no way from a hard field to an easy one
  EXPECT_EQ(Previous(202), 201);
  EXPECT_EQ(Previous(201), town);
}

TEST(NavigatorTest, SomeAreOpenAtTimes) {
  MapNavigator::ServerTimeRange range{1, 9, 30, 18, 0};
  struct {
    int hour, minute;
    bool isOpen;
  } const cases[] = {{9, 29, false}, {9, 30, true}, {17, 59, true}, {18, 0, false}};
  for (auto& c : cases) {
    for (bool invert : {false, true}) {
      range.invert = invert;
      EXPECT_EQ(range.Allows(c.hour * 60 + c.minute), c.isOpen != invert) << c.hour << ":" << c.minute;
    }
  }
}
