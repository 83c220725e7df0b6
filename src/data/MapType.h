#pragma once
// The kinds of maps. What each of them means for the game stands in rules/RoomKinds.cpp. Who only passes one on needs
// no more than ResourceMap.h.
#include "core/Localization.h"
#include "engine/base/Enum.h"

// The texts "Map_Type_DUNGEON" and so on are their names.
ENUM(MapType, NONE, LOBBY, PLAZA, DUNGEON, ONI_ROOM, TIME_LIMITED, TIME_LIMITED_WORLD, TIME_LIMITED_REALM, MOONLIGHT,
     TUTORIAL, CHAOS, FALLEN, REALM, RAID_GOD, RAID_EVENT, RAID_GLOBAL, MISSION, MISSION_WITH_SCENE, CLAN, RANK_HONOR,
     RANK_CONQUER, EVENT_WAVE, DEV)
std::string L(MapType type, const auto&... arguments) {
  return L("Map_Type_" + std::string(NameOf(type)), arguments...);
}
