#pragma once
// What a row says of others is so, in each language: what a thing is called, how many are wanted, and who gives it.
#include "checks/Source.h"

void CheckClaims(const std::vector<Source>& tables, Faults& faults);
