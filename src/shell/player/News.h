#pragma once
// What a server tells by itself of the player: PlayerPushes.cpp. It may tell what a request has changed only after its
// reply; until then every price and button still goes by what was before.
#include "engine/frame/Routine.h"

// Goes up with all that is told.
inline int newsCount = 0;

// Until something is told that wasn't `known`; half a second at most, as there may be nothing to tell.
Routine News(int known);
