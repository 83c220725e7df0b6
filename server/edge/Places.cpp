#include "server/edge/Places.h"

#include <algorithm>

#include "core/RoomMode.h"
#include "server/edge/Habits.h"

using namespace Constants;

namespace {

const Place places[] = {
    {.mapID = lobbyMapID,
     .mode = RoomMode::FIELD,
     .name = "Lantern Town",
     .bounds = {-9, -12, 18, 24},
     .entrance = {0, -2},
     .inhabitants =
         {{.dataID = 1001,
           .name = "Tea keeper",
           .home = {3.5f, 4},
           .habit = Wander,
           .range = 1.5f,
           .rest = 8,
           .team = TeamTag::NEUTRAL},
          {.dataID = 1002,
           .name = "Lamp maker",
           .home = {-3.5f, 1.5f},
           .habit = Wander,
           .range = 5,
           .speed = 1.3f,
           .team = TeamTag::NEUTRAL},
          {.dataID = 2001, .name = "Blot", .home = {5, -8}, .habit = Wander, .speed = 1.8f, .rest = 2, .count = 3}}},
};

}  // namespace

const Place* FindPlace(int mapID) {
  auto found = std::ranges::find(places, mapID, &Place::mapID);
  return found == std::end(places) ? nullptr : &*found;
}
