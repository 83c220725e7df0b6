#include "core/DateManager.h"

#include "core/YearlyDates.h"

using namespace std::chrono;

static sys_days Day(DateTime time) { return floor<days>(time); }

static year_month_day Calendar(DateTime time) { return Day(time); }

int DateManager::GetDate(DateTime time) {
  return GetYearMonthInteger(time) * 100 + int(unsigned(Calendar(time).day()));
}

int DateManager::GetYearMonthInteger(DateTime now) {
  return int(Calendar(now).year()) * 100 + int(unsigned(Calendar(now).month()));
}

int DateManager::GetYearWeekInteger(DateTime now) {
  sys_days thursday = Day(StartOfWeek(now)) + days(3);  // lies in the year that the week belongs to
  year year = Calendar(thursday).year();
  return int(year) * 100 + int((thursday - sys_days(year / 1 / 1)).count()) / 7 + 1;
}

int DateManager::GetYearBiweeklyInteger(DateTime now) {
  int week = GetYearWeekInteger(now);
  return week == 202501 ? 101225 : week / 2;  // the servers count the first week of 2025 to a fortnight of 2024
}

DateTime DateManager::StartOfWeek(DateTime time, weekday startOfWeek) {
  return Day(time) - (weekday(Day(time)) - startOfWeek);
}

DateTime DateManager::StartOfBiweekly(DateTime time, weekday startOfWeek) {
  DateTime start = StartOfWeek(time, startOfWeek);
  bool isSecondWeek = GetYearBiweeklyInteger(start) == GetYearBiweeklyInteger(start - days(1));
  return isSecondWeek ? start - weeks(1) : start;
}

DateTime DateManager::EndOfBiweekly(DateTime time, weekday startOfWeek) {
  DateTime nextWeek = StartOfWeek(time, startOfWeek) + weeks(1);
  bool isFirstOfTwo = StartOfBiweekly(nextWeek, startOfWeek) == StartOfBiweekly(time, startOfWeek);
  return isFirstOfTwo ? nextWeek + weeks(1) : nextWeek;
}

DateTime DateManager::StartOfNextMonth(DateTime time) {
  year_month_day today = Calendar(time);
  return sys_days((today.year() / today.month() + months(1)) / 1);
}

int DateManager::GetDayOfWeek(DateTime time, weekday startOfWeek) {
  return int((weekday(Day(time)) - startOfWeek).count());
}

int DateManager::GetDayOfWeek(weekday startOfWeek) {
  return GetDayOfWeek(Utility::FromSeconds(Time().utc), startOfWeek);
}

bool Utility::IsWithinDates(std::optional<DateTime> startAt, std::optional<DateTime> untilAt, DateTime now) {
  if (startAt && untilAt && IsYearly(*startAt)) return IsInSeason(*startAt, *untilAt, now);
  return (!startAt || now >= *startAt) && (!untilAt || IsYearly(*untilAt) || now <= *untilAt);
}

bool Utility::CheckStartUntilAt(std::optional<DateTime> startAt, std::optional<DateTime> untilAt, bool checkStartAt,
                                bool checkUntilAt) {
  if (!checkStartAt) startAt.reset();
  if (!checkUntilAt) untilAt.reset();
  return IsWithinDates(startAt, untilAt, worldClock.ServerDateTime());
}
