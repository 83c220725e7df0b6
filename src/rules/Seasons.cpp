/*
 * Tells whether a banner is up, until when, and whether a map or event rests with its banners.
 * Dates and weekly turns are separate conditions, and WeeksUntilRest supplies the turns to both
 * IsUp and EndOf.
 */
#include "rules/Seasons.h"

#include <algorithm>

#include "core/DateManager.h"
#include "core/YearlyDates.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"

namespace {

// Until its rest: 0 in that week. None for what takes no turns.
std::optional<int> WeeksUntilRest(const ResourceItem& banner, DateTime now) {
  const std::vector<int>& turns = GameData::Get().GetIntArray("EventTurns");
  const int games = int(turns.size()), turn = int(std::ranges::find(turns, banner.id) - turns.begin());
  // An empty table leaves here too, before the remainder by zero below.
  if (turn == games) return {};
  const auto week = std::chrono::floor<std::chrono::weeks>(DateManager::StartOfWeek(now)).time_since_epoch().count();
  // With 4 games, turn 1 and week 10 this is (1 + 4 - 2) % 4 = 3; in week 13 it is 0.
  return (turn + games - int(week % games)) % games;
}

}  // namespace

bool IsUp(const ResourceItem& banner, DateTime now) {
  // An empty optional differs from 0, so a banner without turns goes by its dates alone.
  return Utility::IsWithinDates(banner, now) && WeeksUntilRest(banner, now) != 0;
}

std::optional<DateTime> EndOf(const ResourceItem& banner, DateTime now) {
  if (auto weeks = WeeksUntilRest(banner, now)) return DateManager::StartOfWeek(now) + std::chrono::weeks(*weeks);
  if (!banner.untilAt) return {};
  return Utility::NextOf(*banner.untilAt, now);
}

Verdict IsOn(int id, DateTime now) {
  const std::string link = ":" + std::to_string(id);
  std::vector<const ResourceItem*> banners = ResourceManager::Get().GetItemsByType(ItemType::NOTICE);
  // The colon keeps 12 from matching a name that ends in ":112".
  std::erase_if(banners, [&](const ResourceItem* banner) { return !banner->PopupName().ends_with(link); });
  // none_of holds for an empty list, so without the first test anything without banners would be
  // refused.
  const bool rests = !banners.empty() && std::ranges::none_of(banners, [now](auto* one) { return IsUp(*one, now); });
  return rests ? Verdict{StatusCode::CANNOT_DO_NOW, "Event_NotRunning"} : Verdict();
}
