#pragma once
#include "checks/Rows.h"

void CheckWays(Faults& faults);  // "Go" of a goal leads where the goal can be done
