#pragma once
#include <cstdint>

// What the device keeps for a chain belongs to the player who signs in there. That of the one before is put aside until
// he comes back. Before the settings are read anew: GamePrefs<>::ClearAll.
void UseSettingsOf(int64_t playerID);
