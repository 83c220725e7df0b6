#pragma once
// Screens, cells, kit, units, effects and maps: what the classes that they name make of them.
#include "checks/Source.h"

void CheckLayouts(const std::vector<Source>& layouts, const std::vector<Source>& additions, Faults& faults);
