#pragma once
// Hunting has to lead on.
#include "checks/Source.h"

void CheckFields(Faults& faults);  // of the loaded tables; docs/balance.md has what a minute on each field brings
