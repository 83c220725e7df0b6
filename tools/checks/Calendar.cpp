/*
 * Walks through 104 weeks from the start of 2027, and reports each week in which the set of
 * visible notices and boards stays the same from day to day. OnShow gives that set for one moment,
 * and is asked once a day.
 */
#include "checks/Calendar.h"

#include <fmt/format.h>

#include <set>

#include "core/DateManager.h"
#include "data/ResourceManager.h"
#include "rules/Seasons.h"

namespace {

using namespace std::chrono;

// Banners and boards that a player finds on the event board
std::set<int> OnShow(DateTime now) {
  std::set<int> shown;
  for (ItemType type : {ItemType::NOTICE, ItemType::BOARD}) {
    for (const ResourceItem* row : ResourceManager::Get().GetItemsByType(type)) {
      if (row->visible && IsUp(*row, now)) shown.insert(row->id);
    }
  }
  return shown;
}

}  // namespace

void CheckCalendar(Faults& faults) {
  const DateTime first = DateManager::StartOfWeek(sys_days(2027y / 1 / 4)), last = first + weeks(104);
  std::set<int> before = OnShow(first - days(1));
  for (DateTime week = first; week < last; week += weeks(1)) {
    bool hasNews = false;
    for (int day = 0; day < 7; day++) {
      // `before` is carried over from the previous week, so a change on the first day counts for
      // the new one. What begins and ends between two daily looks goes unnoticed.
      std::set<int> shown = OnShow(week + days(day));
      hasNews |= shown != before;
      before = std::move(shown);
    }
    if (!hasNews) faults.push_back(fmt::format("Nothing begins or ends in the week of {}", DateManager::GetDate(week)));
  }
}
