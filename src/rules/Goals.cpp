#include "rules/Goals.h"

#include <algorithm>

#include "core/Parse.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "net/messages/players.pb.h"
#include "rules/Owner.h"

using State = ResourceAchievement::State;

bool IsRewarded(const Owner& owner, int goalID) {
  const network::TAchievement* goal = owner.GoalRecord(goalID);
  return goal && goal->state() > State::COMPLETED;
}

bool IsLocked(const Owner& owner, const ResourceAchievement& goal) {
  auto locks = [&](int parent) { return parent > 0 && !IsRewarded(owner, parent); };
  return locks(goal.parentID) || locks(goal.clientParentID);
}

bool IsForLevelOf(const Owner& owner, const ResourceAchievement& goal) {
  auto& known = owner.PlayerRecord().public_();
  auto isWithin = [](int level, int least, int most) { return level >= least && (most == 0 || level <= most); };
  return isWithin(known.level(), goal.minLevel, goal.maxLevel) &&
         isWithin(known.world_level(), goal.minWorldLevel, goal.maxWorldLevel) &&
         isWithin(known.realm_level(), goal.minRealmLevel, goal.maxRealmLevel);
}

Verdict MayClaim(const Owner& owner, const ResourceAchievement& goal) {
  const network::TAchievement* own = owner.GoalRecord(goal.id);
  const bool isCompleted = own && own->state() == State::COMPLETED;
  return isCompleted ? Verdict() : Verdict{StatusCode::CANNOT_DO_NOW, "Refusal_NoReward"};
}

bool HasRewardOnShow(const Owner& owner, const ResourceAchievement& goal) {
  return MayClaim(owner, goal) && !IsLocked(owner, goal);
}

bool LivesOn(const ResourceUnit& monster, const ResourceMap& field) {
  if (monster.id == field.bossID || monster.spawnMapID == field.id) return true;
  for (int kind = 1; kind <= field.monsterID.Count(); kind++) {
    if (field.monsterID.Get(kind) == monster.id) return true;
  }
  return false;
}

std::vector<const ResourceMap*> FieldsOf(const ResourceAchievement& goal) {
  const ResourceManager& tables = ResourceManager::Get();
  const bool isFight = goal.ContainsTag(Tag::ACH_DEFEAT_MONSTER), isFind = goal.ContainsTag(Tag::ACH_GOT_ITEM);
  auto counts = [&](const ResourceUnit* monster) {
    return isFight ? goal.param1 == 0 || monster->id == goal.param1
                   : std::ranges::find(monster->dropAddItems, goal.param1, &AddItem::id) != monster->dropAddItems.end();
  };
  std::vector<const ResourceMap*> fields;
  if (!isFight && !isFind) return fields;
  if (goal.param1 == 0 && goal.currentMapID == 0) return fields;
  for (const ResourceMap* field : tables.GetMapsByType(MapType::DUNGEON)) {
    auto isThere = [&](const ResourceUnit* monster) { return counts(monster) && LivesOn(*monster, *field); };
    if (goal.currentMapID != 0 ? field->id == goal.currentMapID : std::ranges::any_of(tables.GetUnits(), isThere))
      fields.push_back(field);
  }
  return fields;
}

std::string WayTo(const ResourceAchievement& goal) {
  const bool isOwn = goal.targetPopup.empty() || Utility::ComparePopupName(goal.targetPopup, goal.eventPopup);
  if (goal.eventPopup.empty() || !isOwn) return goal.targetPopup;
  if (goal.ContainsTag(Tag::ACH_DEFEAT_MONSTER)) return "Popup_QuickMove";
  const ResourceItem* counted = goal.ContainsTag(Tag::ACH_GOT_ITEM) ? ResourceItem::Get(goal.param1) : nullptr;
  const ResourceItem* game = counted ? ResourceItem::Get(counted->eventID) : nullptr;
  if (!game) return "";
  return game->PopupName().empty() ? game->PopupName(ContentsPopupType::COLLECTION) : game->PopupName();
}
