#pragma once
#include <string>
#include <vector>

#include "engine/frame/Routine.h"

// Makes heavy screens ahead of their first use, one a frame. Those that there are not are left out.
Routine PreloadPopups(std::vector<std::string> names);
