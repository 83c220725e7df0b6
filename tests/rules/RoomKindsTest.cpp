#include "rules/RoomKinds.h"

#include <gtest/gtest.h>

#include "core/RoomMode.h"
#include "data/MapType.h"

namespace {

TEST(RoomKinds, GoByTheRoomsNumberAndThenByTheMap) {
  const std::string coop = "Popup_GameResult_Coop", rank = "Popup_GameResult_Rank";
  const struct {
    MapType type;
    int mode;
    std::string result;
  } cases[] = {
      {MapType::NONE, 150, coop},  // raids, clan raids and ranked games that have come since
      {MapType::NONE, 350, coop},
      {MapType::NONE, 450, rank},
      {MapType::NONE, RoomMode::RANK_CONQUER, "Popup_GameResult_Conquest"},
      {MapType::RAID_GOD, RoomMode::FIELD, ""},
      {MapType::RAID_GOD, 0, coop},  // its row has no number
      {MapType::MISSION, RoomMode::MISSION, coop},
      {MapType::MISSION_WITH_SCENE, RoomMode::MISSION, ""},
      {MapType::PLAZA, RoomMode::GYM, ""},
      {MapType::NONE, 0, ""},
  };
  for (auto& [type, mode, result] : cases) {
    const char* known = RoomKindOf(type, mode).result;
    EXPECT_EQ(known ? known : "", result) << NameOf(type) << " " << mode;
  }
  EXPECT_TRUE(RoomKindOf(MapType::PLAZA, RoomMode::FIELD).isPlace);
  EXPECT_FALSE(RoomKindOf(MapType::PLAZA, RoomMode::GYM).isPlace);
}

}  // namespace
