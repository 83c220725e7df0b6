#pragma once
// What the code may not say, because somebody would be wrong by it: one rule a line in CodeRules.cpp.
#include "checks/Tunables.h"

void CheckCode(const Code& code, Faults& faults);
