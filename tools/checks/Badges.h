#pragma once
// The badge of an offer says how much more is in it than its price would buy singly.
#include "checks/Source.h"

void CheckBadges(Faults& faults);  // of the loaded tables
