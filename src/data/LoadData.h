#pragma once
#include <functional>

#include "engine/frame/Routine.h"

// Reads all that the data files hold, for the login scene: once the player's language is known and the packs are up to
// date. Throws when a document is missing or broken without which the game cannot go on. `progress` hears 0 to 1.
Routine LoadData(std::function<void(float)> progress = {});
