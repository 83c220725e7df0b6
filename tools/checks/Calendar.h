#pragma once
#include "checks/Rows.h"

void CheckCalendar(Faults& faults);  // no week of two years without something that begins or ends
