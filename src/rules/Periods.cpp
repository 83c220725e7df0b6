/*
 * Turns a time into the number of its period and reads counters by it. A counter whose stored
 * number is another period's counts as 0, so nothing has to reset it when a day or month ends.
 */
#include "rules/Periods.h"

#include "core/DateManager.h"
#include "engine/base/Guard.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Owner.h"

int NumberOf(Period period, DateTime now) {
  switch (period) {
    case Period::EVER:
      return 0;
    case Period::DAY:
      return DateManager::GetDate(now);
    case Period::WEEK:
      return DateManager::GetYearWeekInteger(now);
    case Period::TWO_WEEKS:
      return DateManager::GetYearBiweeklyInteger(now);
    case Period::MONTH:
      return DateManager::GetYearMonthInteger(now);
  }
}

// Added in 64 bits, so that the sum can't overflow before it is narrowed.
int CounterOf(int first, int id) { return Saturate<int>(int64_t(first) + id); }

int CountedIn(Period period, const Owner& owner, int counterID, DateTime now) {
  const network::TItem* counter = owner.ItemRecord(counterID);
  return counter && CounterPeriod(*counter) == NumberOf(period, now) ? CounterCount(*counter) : 0;
}
