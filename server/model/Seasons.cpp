/*
 * Decides whether a map or event is on by the dates of the notice items that link to its id;
 * without such a banner it counts as on.
 */
#include "server/model/Seasons.h"

#include <algorithm>

#include "core/DateManager.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"

Verdict IsOn(int id, DateTime now) {
  // The colon keeps id 5 from matching a link that ends in :15.
  const std::string link = ":" + std::to_string(id);
  std::vector<const ResourceItem*> banners = ResourceManager::Get().GetItemsByType(ItemType::NOTICE);
  std::erase_if(banners, [&](const ResourceItem* banner) { return !banner->PopupName().ends_with(link); });
  const bool isOver =
      !banners.empty() && std::ranges::none_of(banners, [now](auto* one) { return Utility::IsWithinDates(*one, now); });
  return isOver ? Verdict{StatusCode::CANNOT_DO_NOW, "Event_NotRunning"} : Verdict();
}
