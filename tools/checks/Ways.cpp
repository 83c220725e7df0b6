#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/Parse.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "rules/Maps.h"

using Type = AchievementType;

constexpr std::string_view travel = "Popup_QuickMove";

// Those that are shown with a "Go"
static bool HasGo(const ResourceAchievement& goal) {
  constexpr Type kinds[] = {Type::GUIDE, Type::GUIDE2, Type::MISSION_DAILY, Type::MISSION_EVENT, Type::MISSION_PROMOTE};
  const bool isHeadline = !goal.IsMission() && !goal.subIDs.empty(), hasRoom = goal.mapID != 0;
  return goal.visible && !isHeadline && !hasRoom && std::ranges::find(kinds, goal.type) != std::end(kinds);
}

// The hunting fields that a goal names by itself, its monster or its thing; none for what is done anywhere.
static std::vector<const ResourceMap*> FieldsOf(const ResourceAchievement& goal) {
  const ResourceManager& tables = ResourceManager::Get();
  const bool isFight = goal.ContainsTag(Tag::ACH_DEFEAT_MONSTER), isFind = goal.ContainsTag(Tag::ACH_GOT_ITEM);
  auto counts = [&](const ResourceUnit* monster) {
    return isFight ? goal.param1 == 0 || monster->id == goal.param1
                   : std::ranges::find(monster->dropAddItems, goal.param1, &AddItem::id) != monster->dropAddItems.end();
  };
  std::vector<const ResourceMap*> fields;
  if (!isFight && !isFind) return fields;
  if (goal.param1 == 0 && goal.currentMapID == 0) return fields;
  for (const ResourceMap* field : GetFields()) {
    auto isThere = [&](const ResourceUnit* monster) { return counts(monster) && LivesOn(*monster, *field); };
    if (goal.currentMapID != 0 ? field->id == goal.currentMapID : std::ranges::any_of(tables.Units(), isThere))
      fields.push_back(field);
  }
  return fields;
}

static void CheckWay(const ResourceAchievement& goal, const ResourceAchievement& done, Faults& faults) {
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
  if (way == travel) return;  // the player finds the field
  const int map = Utility::TryParse<int>(way.substr(travel.size() + 1)).value_or(0);
  if (!fields.empty() && std::ranges::find(fields, map, &ResourceMap::id) == fields.end())
    faults.push_back(fmt::format("Achievement {} leads to map {}, where {} cannot be done", goal.id, map, done.id));
}

bool LivesOn(const ResourceUnit& monster, const ResourceMap& field) {
  if (monster.id == field.bossID || monster.spawnMapID == field.id) return true;
  for (int kind = 1; kind <= field.monsterID.Count(); kind++) {
    if (field.monsterID.Get(kind) == monster.id) return true;
  }
  return false;
}

void CheckWays(Faults& faults) {
  for (const ResourceAchievement* goal : ResourceManager::Get().Achievements()) {
    if (HasGo(*goal) && goal->targetPopup.empty())
      faults.push_back(fmt::format("Achievement {} has no \"Go\"", goal->id));
    if (goal->targetPopup.empty()) continue;
    CheckWay(*goal, *goal, faults);
    for (int id : goal->subIDs) {
      const ResourceAchievement* step = goal->IsMission() ? ResourceAchievement::Get(id) : nullptr;
      if (step) CheckWay(*goal, *step, faults);
    }
  }
}
