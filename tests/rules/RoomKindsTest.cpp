/*
 * Checks what is derived from a room's number together with its map: which result popup belongs to
 * it, and whether it counts as a place.
 */
#include "rules/RoomKinds.h"

#include <gtest/gtest.h>

#include "core/RoomMode.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"

namespace {

// The number decides first of all, and works without a map, as RAID_GOD shows. A map of type
// MISSION gives the coop result even in a FIELD room, while the room number MISSION on another map
// gives none.
TEST(RoomKinds, AResultGoesByTheRoomsNumberOrIsForAMission) {
  const std::string coop = "Popup_GameResult_Coop", rank = "Popup_GameResult_Rank";
  ResourceMap mission, other;
  mission.type = MapType::MISSION;
  const struct {
    const ResourceMap* map;
    int mode;
    std::string result;
  } cases[] = {
      {nullptr, RoomMode::RAID_GOD, coop},
      {&other, 199, coop},
      {&other, 301, coop},
      {&other, RoomMode::MOONLIGHT, coop},
      {&other, RoomMode::EVENT_WAVE, coop},
      {&mission, RoomMode::FIELD, coop},
      {&other, RoomMode::RANK_HONOR, rank},
      {&other, RoomMode::RANK_CONQUER, "Popup_GameResult_Conquest"},
      {&other, RoomMode::FALLEN, "Popup_GameResult_Fallen"},
      {&other, RoomMode::ONI_ROOM, ""},
      {&other, RoomMode::MISSION, ""},
      {nullptr, 100, ""},
  };
  for (auto& [map, mode, result] : cases) {
    const char* known = ResultOf(map, mode);
    // ResultOf returns null where there is no popup, and a std::string must not be built from
    // null.
    EXPECT_EQ(known ? known : "", result) << mode;
  }
}

// The map is a PLAZA both times, so only the room's number can make the difference.
TEST(RoomKinds, WhereMapAndRoomDisagreeTheRoomCounts) {
  EXPECT_TRUE(RoomKindOf(MapType::PLAZA, RoomMode::FIELD).isPlace);
  EXPECT_FALSE(RoomKindOf(MapType::PLAZA, RoomMode::GYM).isPlace);
}

}  // namespace
