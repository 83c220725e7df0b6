#pragma once
#include "checks/Source.h"

// An item that lacks what all others of its type say: forgotten, unless "<!-- Unlike ... -->" stands above it.
void CheckPeers(const std::vector<Source>& tables, Faults& faults);
