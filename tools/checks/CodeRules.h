#pragma once
// What the code may not say, because somebody would be wrong by it: one rule a line in CodeRules.cpp.
#include "checks/Tunables.h"

std::string WithoutComments(std::string code);  // as long as before, so that lines stay where they are

void CheckCode(const Code& code, Faults& faults);
