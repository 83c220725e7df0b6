/*
 * Reads the servers' clock and applies the period rules to the present moment, for counters kept
 * as items of an account.
 */
#include "server/model/Periods.h"

#include "core/DateManager.h"
#include "net/records/Parameters.h"
#include "server/model/Items.h"

uint32_t ServerSeconds() { return uint32_t(Utility::GetSystemTime()); }
DateTime ServerDate() { return Utility::FromSeconds(Utility::GetSystemTime()); }

bool IsRunning(std::optional<DateTime> startAt, std::optional<DateTime> untilAt) {
  return Utility::IsWithinDates(startAt, untilAt, ServerDate());
}

int CountedIn(Period period, Account& account, int counterID) {
  return CountedIn(period, account, counterID, ServerDate());
}

void CountIn(Period period, Account& account, int counterID, int more) {
  // Read before the period number is overwritten below, as it depends on it. The sum is made in 64
  // bits, then held between 0 and INT32_MAX, so a negative `more` cannot go below 0.
  int64_t count = int64_t(CountedIn(period, account, counterID)) + more;
  network::TItem& counter = RecordOf(account, counterID);
  CounterPeriod.Set(counter, NumberOf(period));
  CounterCount.Set(counter, int(std::clamp<int64_t>(count, 0, INT32_MAX)));
}
