#pragma once
#include <string>

#include "game/autoplay/Lines.h"

// A screen that stays open while things change behind it, as during a hunt, says the same as one that is opened
// afterwards, and keeps what the player has scrolled to, typed and chosen. What differs, in a Session with no screen
// open.
Lines TryChangesBehind(const std::string& screen);
