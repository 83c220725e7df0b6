#pragma once
// Tables as a tired hand leaves them: rows and values are missing, name what isn't there, are a thousand times too
// large or have the wrong sign. Whatever they say, the game goes on.
#include <string>

#include "game/autoplay/Lines.h"

// Opens the screen beside such tables, also by odd links, and taps on it. Other luck for each seed; says what went
// wrong when the game has ended, or stood still for long.
Lines TrySpoiledTables(const std::string& screen, int seed);
void OpenOnSpoiledTables(const std::string& screen);  // with some seeds, from the session's on; prints that
