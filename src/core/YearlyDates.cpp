#include "core/YearlyDates.h"

using namespace std::chrono;

constexpr year everyYear{1900};  // which a date without one is read as

static year YearOf(DateTime time) { return year_month_day(floor<days>(time)).year(); }
static DateTime InYear(year when, DateTime date) {
  const sys_days midnight = floor<days>(date);
  const year_month_day day(midnight);
  return sys_days(when / day.month() / day.day()) + (date - midnight);
}

bool Utility::IsYearly(DateTime date) { return YearOf(date) == everyYear; }

DateTime Utility::NextOf(DateTime date, DateTime now) {
  if (!IsYearly(date)) return date;
  const DateTime thisYear = InYear(YearOf(now), date);
  return thisYear > now ? thisYear : InYear(YearOf(now) + years(1), date);
}

bool Utility::IsInSeason(DateTime startAt, DateTime untilAt, DateTime now) {
  return NextOf(untilAt, now) <= NextOf(startAt, now);
}

DateTime Utility::EndOf(std::optional<DateTime> startAt, DateTime untilAt, DateTime now) {
  const DateTime next = NextOf(untilAt, now);
  const bool isBetween = startAt && IsYearly(*startAt) && IsYearly(untilAt) && !IsInSeason(*startAt, untilAt, now);
  return isBetween ? InYear(YearOf(next) - years(1), untilAt) : next;
}
