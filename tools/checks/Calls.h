#pragma once
// What a player's records hold is read by somebody.
#include "checks/Tunables.h"

// `others` is the code of tools and benchmarks, which may read what the game doesn't.
void CheckCalls(const Code& code, const Code& others, Faults& faults);
