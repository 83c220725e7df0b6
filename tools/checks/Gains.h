#pragma once
// Nothing may pay for itself: whoever turns a good into others, and those into more of it, has no need of the game. And
// nothing may be sold for far more than the same costs elsewhere.
#include "checks/Source.h"

// Both of the loaded tables
void CheckGains(Faults& faults);
void CheckTraps(Faults& faults);
