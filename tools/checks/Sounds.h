#pragma once
// Whatever is played has a recipe, and whatever has a recipe or a row is played.
#include "checks/Tunables.h"

void CheckSounds(const std::vector<Source>& recipes, const std::vector<Source>& tables,
                 const std::vector<Source>& layouts, const Code& code, Faults& faults);
