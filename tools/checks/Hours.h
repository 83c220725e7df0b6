#pragma once
// What has neither a ticket nor a limit a day may not stand in for the rest of the game: an hour of it brings no more
// rubies than a raid. What can be turned into rubies counts as well.
#include "checks/Source.h"

void CheckHours(Faults& faults);  // of the loaded tables
