#pragma once
// Nothing is sold for rubies at more than half too much: for the same goods elsewhere, as often as one likes or each
// day.
#include "checks/Source.h"

void CheckTraps(Faults& faults);  // of the loaded tables
