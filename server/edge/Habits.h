#pragma once
// What units do by themselves, one function for each habit. They are called ten times a second.
#include "server/edge/Places.h"

void Wander(EdgeRoom& room, EdgeUnit& unit);  // here and there around home, with rests; looks at players who come near
