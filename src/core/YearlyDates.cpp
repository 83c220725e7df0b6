#include "core/YearlyDates.h"

using namespace std::chrono;

constexpr year everyYear{1900};  // which a date without one is read as

static year YearOf(DateTime time) { return year_month_day(floor<days>(time)).year(); }

bool Utility::IsYearly(DateTime date) { return YearOf(date) == everyYear; }

DateTime Utility::NextOf(DateTime date, DateTime now) {
  if (!IsYearly(date)) return date;
  const year_month_day day(floor<days>(date));
  const DateTime thisYear = sys_days(YearOf(now) / day.month() / day.day());
  return thisYear > now ? thisYear : sys_days((YearOf(now) + years(1)) / day.month() / day.day());
}

bool Utility::IsInSeason(DateTime startAt, DateTime untilAt, DateTime now) {
  return NextOf(untilAt, now) <= NextOf(startAt, now);
}
