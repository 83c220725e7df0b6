#pragma once
// Short cuts between the maps, for stations that are not about the way.
#include "core/TownMap.h"
#include "engine/frame/Routine.h"

constexpr int reedBank = 10101, blossomPath = 10102;

Routine GoTo(int mapID);       // anew, also when the player is there already
Routine ArrivesIn(int mapID);  // waits until the player stands there and sees the display
