#pragma once
// Tags.md says what each tag means, and in which table; and the parameters of items.
#include "checks/Tunables.h"

void CheckTags(const std::vector<Source>& tables, const std::string& tagsFile, const Code& code, Faults& faults);
