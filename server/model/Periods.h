#pragma once
// The servers' calendar, and what an account counts anew in each day, week or month.
#include <cstdint>
#include <optional>

#include "rules/Periods.h"

class Account;

constexpr uint32_t secondsOfDay = 24 * 60 * 60;
uint32_t ServerSeconds();  // since 1970, as in `until_at`
DateTime ServerDate();
bool IsRunning(std::optional<DateTime> startAt, std::optional<DateTime> untilAt);

// See rules/Periods.h. Both are about now.
inline int NumberOf(Period period) { return NumberOf(period, ServerDate()); }
int CountedIn(Period period, Account& account, int counterID);
void CountIn(Period period, Account& account, int counterID, int more);
