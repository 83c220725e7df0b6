#pragma once
// What something costs, and whether a player can pay it.
#include <cstdint>
#include <vector>

#include "rules/Verdict.h"

class Owner;

struct Charge {
  int dataID;
  int64_t count;
};
using Bill = std::vector<Charge>;  // as in the tables, a line without an item or a count costs nothing

Verdict MayPay(const Owner& owner, const Bill& bill, int64_t times = 1);  // says what is lacking, the first line first
