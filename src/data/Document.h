#pragma once
#include <string>

#include "engine/frame/Routine.h"

// Reads a data file such as "tables/Items.xml" on another thread: from the packs, or else from what comes with the
// program. Throws when there is none.
Routine ReadDocument(std::string name, std::string* text);
