#pragma once
// Functions of the game that nothing in it calls stay, for what is still to come, and their files say so:
//   // Nothing in the game calls HttpGet and HttpPost yet.
// And what a player's records hold is read by somebody.
#include "checks/Tunables.h"

// `others` is the code of tools and benchmarks, which may call what the game doesn't.
void CheckCalls(const Code& code, const Code& others, Faults& faults);
