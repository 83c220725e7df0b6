#pragma once
// The numbers, switches and texts of content/tables/GameData, beside the code that asks for them.
#include <map>

#include "checks/Source.h"

using Code = std::map<std::string, std::string>;  // the files of src/ and server/, by path

void CheckTunables(const std::vector<Source>& tables, const Code& code, const std::vector<Source>& layouts,
                   Faults& faults);
