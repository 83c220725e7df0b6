#include "rules/Seasons.h"

#include <algorithm>

#include "core/DateManager.h"
#include "core/YearlyDates.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"

namespace {

// Until its rest: 0 in that week. None for what takes no turns.
std::optional<int> WeeksUntilRest(const ResourceItem& banner, DateTime now) {
  const std::vector<int>& turns = GameData::Get().GetIntArray("EventTurns");
  const int games = int(turns.size()), turn = int(std::ranges::find(turns, banner.id) - turns.begin());
  if (turn == games) return {};
  const auto week = std::chrono::floor<std::chrono::weeks>(DateManager::StartOfWeek(now)).time_since_epoch().count();
  return (turn + games - int(week % games)) % games;
}

}  // namespace

bool IsUp(const ResourceItem& banner, DateTime now) {
  return Utility::IsWithinDates(banner, now) && WeeksUntilRest(banner, now) != 0;
}

std::optional<DateTime> EndOf(const ResourceItem& banner, DateTime now) {
  if (auto weeks = WeeksUntilRest(banner, now)) return DateManager::StartOfWeek(now) + std::chrono::weeks(*weeks);
  if (!banner.untilAt) return {};
  return Utility::NextOf(*banner.untilAt, now);
}
