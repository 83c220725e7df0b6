#pragma once
// What is counted anew in each day, week or month. A counter is an item, so that client and servers know it: `param1`
// is the number of its period, `param2` the count.
#include "core/Clock.h"

class Owner;

enum class Period { EVER, DAY, WEEK, TWO_WEEKS, MONTH };

int NumberOf(Period period, DateTime now);  // 20250307, 202510; 0 for EVER
int CountedIn(Period period, const Owner& owner, int counterID, DateTime now);
