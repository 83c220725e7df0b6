#pragma once
// "Popup_JoinRaidGodRoom:2001030" leads nowhere when no table has that number.
#include "checks/Source.h"

void CheckLinks(const std::vector<Source>& tables, const std::vector<Source>& layouts, Faults& faults);
