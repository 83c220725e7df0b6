#pragma once
// The servers' calendar, and what an account counts anew in each day, week or month.
#include <cstdint>
#include <optional>

#include "core/Clock.h"

class Account;

enum class Period { EVER, DAY, WEEK, TWO_WEEKS, MONTH };

uint32_t ServerSeconds();  // since 1970, as in `until_at`
DateTime ServerDate();
bool IsRunning(std::optional<DateTime> startAt, std::optional<DateTime> untilAt);
int NumberOf(Period period);  // of the one that runs: 20250307, 202510; 0 for EVER

// A counter is an item, so that the client knows it: `param1` is the period's number, `param2` the count.
int CountedIn(Period period, Account& account, int counterID);
void CountIn(Period period, Account& account, int counterID, int more);
