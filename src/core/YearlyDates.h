#pragma once
// A date without a year, "--12-01" in the tables, comes every year. A row that has two such dates has a season: it
// begins on the first and lasts until the second, which may lie in the next year. Two equal ones are a whole year,
// and one alone bounds nothing.
#include <optional>

#include "core/Clock.h"

namespace Utility {

bool IsYearly(DateTime date);
DateTime NextOf(DateTime date, DateTime now);  // after now; a date with a year is itself
bool IsInSeason(DateTime startAt, DateTime untilAt, DateTime now);
DateTime EndOf(std::optional<DateTime> startAt, DateTime untilAt, DateTime now);  // between two seasons the last one's

}  // namespace Utility
