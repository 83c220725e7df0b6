#pragma once
// Which maps there are, who lives on them and where. A new inhabitant is a line in Places.cpp.
#include <vector>

#include "core/Constants.h"
#include "engine/base/Math.h"

class EdgeRoom;
struct EdgeUnit;

// What a unit does by itself. Habits.h has them.
using Habit = void (*)(EdgeRoom& room, EdgeUnit& unit);

struct Inhabitant {
  int dataID = 0;  // in the table of units
  const char* name = "";
  Vec2 home{};
  Habit habit = nullptr;
  float range = 3;  // how far it goes from home,
  float speed = 1;  // units a second,
  float rest = 4;   // and how long it stays somewhere, in seconds and on average
  int count = 1;    // that many of them, around the same home
  int level = 1;
  uint32_t team = Constants::TeamTag::ENEMY;
};

struct Place {
  int mapID, mode;
  const char* name;
  Rect bounds;  // where one can walk
  Vec2 entrance;
  int maxPlayers = 50;
  std::vector<Inhabitant> inhabitants;
};

constexpr int lobbyMapID = 10000;

const Place* FindPlace(int mapID);  // null when there is no such map
