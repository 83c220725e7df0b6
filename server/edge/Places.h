#pragma once
// Which maps there are and who lives on them.
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/Constants.h"
#include "core/TownMap.h"
#include "engine/base/Math.h"

class EdgeRoom;
struct EdgeUnit;

// What a unit does by itself. Habits.h has them.
using Habit = void (*)(EdgeRoom& room, EdgeUnit& unit);

struct Inhabitant {
  int dataID = 0;  // in the table of units
  uint32_t team = Constants::TeamTag::ENEMY;
  int level = 1, count = 1;
  Vec2 home{};
  Habit habit = nullptr;
  float range = 3;  // how far it goes from home,
  float speed = 1;  // units a second,
  float rest = 4;   // and how long it stays somewhere, in seconds and on average

  bool isOfNest = false;            // when it has fallen, another one comes where somebody hunts: Nests.cpp
  bool roams = false;               // it has no range, but goes to see who is there
  bool isCalled = false;            // into a game: it goes for the players wherever they are, and does not come back
  bool getsUp = false;              // it stays where it has fallen, until its mode revives it
  bool flies = false;               // over walls and water
  int64_t ownerID = 0, itemID = 0;  // of a pet: the player who has called it, what it is in the bag,
  std::string genes = {};           // and what puts its body together, see PetGenes
};

bool Covers(const std::vector<Vec2>& wall, Vec2 point);

struct Place {
  int mapID, mode, maxPlayers;
  Rect bounds;                           // where one can walk,
  std::vector<std::vector<Vec2>> walls;  // but for these; each has its corners in order and is convex
  Vec2 entrance;
  std::map<std::string, Vec2> spawners;  // other ways in: "PortalPrev", where one comes from the map before
  std::vector<Inhabitant> inhabitants;

  bool IsFree(Vec2 point) const;  // of walls
  Vec2 Inside(Vec2 point) const;  // of the bounds, as near as possible
  Vec2 Ground(Vec2 point) const;  // the same, and out of the walls
  Vec2 Entrance(const std::string& spawner) const {
    auto found = spawners.find(spawner);
    return found == spawners.end() ? entrance : found->second;
  }
};

std::optional<Place> FindPlace(int mapID);  // nothing when there is no such map
