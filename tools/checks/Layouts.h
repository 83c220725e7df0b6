#pragma once
// Screens, cells, kit, units, effects and maps: what the classes that they name make of them.
#include "checks/Tunables.h"

void CheckLayouts(const std::vector<Source>& layouts, const std::vector<Source>& additions, const Code& code,
                  Faults& faults);
