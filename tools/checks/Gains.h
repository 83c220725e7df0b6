#pragma once
// Nothing may pay for itself: whoever turns a good into others, and those into more of it, has no need of the game.
#include "checks/Source.h"

void CheckGains(Faults& faults);  // of the loaded tables
