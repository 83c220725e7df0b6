#pragma once
#include "checks/Rows.h"

struct ResourceMap;
struct ResourceUnit;

bool LivesOn(const ResourceUnit& monster, const ResourceMap& field);
void CheckWays(Faults& faults);  // "Go" of a goal leads where the goal can be done
