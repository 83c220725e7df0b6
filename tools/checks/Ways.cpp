#include "checks/Ways.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/Parse.h"
#include "data/ResourceManager.h"
#include "rules/Goals.h"

namespace {

using Type = AchievementType;

constexpr std::string_view travel = "Popup_QuickMove";

// Those that are shown with a "Go"
bool HasGo(const ResourceAchievement& goal) {
  constexpr Type kinds[] = {Type::GUIDE, Type::GUIDE2, Type::MISSION_DAILY, Type::MISSION_EVENT, Type::MISSION_PROMOTE};
  const bool isHeadline = !goal.IsMission() && !goal.subIDs.empty(), hasRoom = goal.mapID != 0;
  return goal.visible && !isHeadline && !hasRoom && std::ranges::find(kinds, goal.type) != std::end(kinds);
}

// Of a game of an event
bool CountsPoints(const ResourceAchievement& goal) {
  const ResourceItem* item = goal.ContainsTag(Tag::ACH_GOT_ITEM) ? ResourceItem::Get(goal.param1) : nullptr;
  return !goal.eventPopup.empty() && item && item->ContainsTag(Tag::CLIENT_EVENT_POINT);
}

void CheckWay(const ResourceAchievement& goal, const ResourceAchievement& done, Faults& faults) {
  const std::string& way = goal.targetPopup;
  const auto fields = FieldsOf(done);
  const bool namesField = done.currentMapID != 0 && !fields.empty(),
             isFight = done.ContainsTag(Tag::ACH_DEFEAT_MONSTER);
  const ResourceMap* raid = done.ContainsTag(Tag::ACH_RAID_GOD_CLEAR) ? ResourceMap::Get(done.param1) : nullptr;
  if (raid && way != raid->GetMainMap().popupName)
    faults.push_back(fmt::format("Achievement {} names raid {}, and its \"Go\" leads to {}", goal.id, raid->id, way));
  if (!way.starts_with(travel)) {
    if ((namesField || (isFight && !fields.empty())) && goal.subIDs.size() <= 1)
      faults.push_back(fmt::format("Achievement {} is done on a field, and its \"Go\" leads to {}", goal.id, way));
    return;
  }
  if (way == travel) return;  // the game finds the field
  const int map = Utility::TryParse<int>(way.substr(travel.size() + 1)).value_or(0);
  if (!fields.empty() && std::ranges::find(fields, map, &ResourceMap::id) == fields.end())
    faults.push_back(fmt::format("Achievement {} leads to map {}, where {} cannot be done", goal.id, map, done.id));
}

}  // namespace

void CheckWays(Faults& faults) {
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievements()) {
    if (HasGo(*goal) && goal->targetPopup.empty())
      faults.push_back(fmt::format("Achievement {} has no \"Go\"", goal->id));
    if (CountsPoints(*goal) && WayTo(*goal).empty())
      faults.push_back(fmt::format("Achievement {} counts points of a game that names no screen", goal->id));
    if (goal->targetPopup.empty()) continue;
    CheckWay(*goal, *goal, faults);
    for (int id : goal->subIDs) {
      const ResourceAchievement* step = goal->IsMission() ? ResourceAchievement::Get(id) : nullptr;
      if (step) CheckWay(*goal, *step, faults);
    }
  }
}
