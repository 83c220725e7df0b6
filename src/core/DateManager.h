#pragma once
// Days, weeks and months as the numbers that the servers store in counters, and the starts of such periods.
// Days begin at 00:00 UTC; weeks are those of ISO 8601, from Monday on, unless a caller names another first day.
#include <optional>

#include "core/Clock.h"

namespace DateManager {

using std::chrono::weekday;

int GetDate(DateTime time);                                           // 20250307
int GetYearMonthInteger(DateTime now = worldClock.ServerDateTime());  // 202503
int GetYearWeekInteger(DateTime now = worldClock.ServerDateTime());   // 202510, with the year that the week belongs to
int GetYearBiweeklyInteger(DateTime now = worldClock.ServerDateTime());  // even weeks pair with the odd ones after them
inline int GetIso8601WeekOfYear(DateTime time) { return GetYearWeekInteger(time) % 100; }
inline int GetTodayDate() { return GetDate(worldClock.ServerDateTime()); }

DateTime StartOfWeek(DateTime time, weekday startOfWeek = std::chrono::Monday);
DateTime StartOfBiweekly(DateTime time, weekday startOfWeek = std::chrono::Monday);
DateTime EndOfBiweekly(DateTime time, weekday startOfWeek = std::chrono::Monday);  // around a new year after one week
DateTime StartOfNextMonth(DateTime time);

// Days since the last `startOfWeek`; without a time by the device's clock.
int GetDayOfWeek(DateTime time, weekday startOfWeek = std::chrono::Monday);
int GetDayOfWeek(weekday startOfWeek = std::chrono::Monday);

}  // namespace DateManager

namespace Utility {

// Whether `now` lies between the two, both included. An absent bound always holds.
bool IsWithinDates(std::optional<DateTime> startAt, std::optional<DateTime> untilAt, DateTime now);
bool IsWithinDates(const auto& row, DateTime now) { return IsWithinDates(row.startAt, row.untilAt, now); }

// The same for the world server's time.
bool CheckStartUntilAt(std::optional<DateTime> startAt, std::optional<DateTime> untilAt, bool checkStartAt = true,
                       bool checkUntilAt = true);

template <class Record>
  requires requires(const Record& record) { record.startAt, record.untilAt; }
bool CheckStartUntilAt(const Record& record, bool checkStartAt = true, bool checkUntilAt = true) {
  return CheckStartUntilAt(record.startAt, record.untilAt, checkStartAt, checkUntilAt);
}

}  // namespace Utility
