#pragma once
// What is counted anew in each day, week or month. A counter is an item, so that client and servers know it: `param1`
// is the number of its period, `param2` the count.
#include "core/Clock.h"

class Owner;

enum class Period { EVER, DAY, WEEK, TWO_WEEKS, MONTH };

// How often more something can be had, and how often in all. Who shows both asks a rule for both.
struct Allowance {
  int left = 0, most = 0;
};

int NumberOf(Period period, DateTime now);  // 20250307, 202510; 0 for EVER
int CounterOf(int first, int id);           // of a row, from DAILY_BUY_LIMIT_0 on or the like
int CountedIn(Period period, const Owner& owner, int counterID, DateTime now);
