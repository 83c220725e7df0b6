#include "rules/Missions.h"

#include <algorithm>

#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "rules/Bonuses.h"
#include "rules/Goals.h"

namespace {

using enum AchievementType;
using State = ResourceAchievement::State;

int StateOf(const Owner& owner, const ResourceAchievement& mission) {
  const network::TAchievement* own = owner.GoalRecord(mission.id);
  return own ? own->state() : State::DISABLED;
}

bool HasDailyInHand(const Owner& owner) {
  return std::ranges::any_of(ResourceManager::Get().GetAchievementsByType(MISSION_DAILY), [&](auto* one) {
    return StateOf(owner, *one) == State::DOING || StateOf(owner, *one) == State::COMPLETED;
  });
}

bool Waits(const Owner& owner, const ResourceAchievement& mission, DateTime now) {
  const network::TItem* wait = mission.type == MISSION_DAILY     ? owner.ItemRecord(ItemIDs::MISSION_DAILY_LIMIT)
                               : mission.type == MISSION_PROMOTE ? owner.ItemRecord(ItemIDs::MISSION_PROMOTE_LIMIT)
                                                                 : nullptr;
  return wait && wait->until_at() > Utility::ToSeconds(now);
}

Verdict Refused(const std::string& reason) { return {StatusCode::CANNOT_DO_NOW, reason}; }

}  // namespace

int MissionGradeOf(const Owner& owner) { return std::max(owner.PlayerRecord().public_().mission_grade(), 1); }

int OfMissionGrade(const Owner& owner, const char* tunable) {
  return Utility::GetSafe(GameData::Get().GetIntArray(tunable), MissionGradeOf(owner) - 1);
}

int DailyMissionsADay(const Owner& owner) {
  auto more = [grade = MissionGradeOf(owner)](auto& bonus) { return bonus.bonusMissionCount.Get(grade - 1); };
  return OfMissionGrade(owner, "MissionDailyLimit") + BonusOf(owner, Tag::BONUS_MISSION_DAILY_LIMIT, more);
}

const ResourceItem* LackingMasteryOf(const Owner& owner) {
  auto& masters = ResourceManager::Get().GetItemsByTag(Tag::WEAPON_MASTER);
  auto master = std::ranges::find(masters, MissionGradeOf(owner), &ResourceItem::grade);
  const network::TItem* own = master == masters.end() ? nullptr : owner.ItemRecord((*master)->id);
  return own && own->level() < 1 ? *master : nullptr;
}

Verdict IsMissionOn(const Owner& owner, const ResourceMap& map, DateTime now) {
  if (map.missionAchievementID == 0) return {};
  const network::TAchievement* own = owner.GoalRecord(map.missionAchievementID);
  const bool isOn =
      own && own->state() == State::DOING && (own->until_at() == 0 || own->until_at() >= Utility::ToSeconds(now));
  return isOn ? Verdict() : Refused("Refusal_MissionNotOn");
}

Verdict MayStart(const Owner& owner, const ResourceAchievement& mission, DateTime now) {
  if (Waits(owner, mission, now)) return Refused("Refusal_MissionWait");
  if (mission.type == MISSION_PROMOTE && LackingMasteryOf(owner)) return Refused("");
  if (mission.type == MISSION_DAILY && HasDailyInHand(owner)) return Refused("Refusal_MissionRuns");
  return StateOf(owner, mission) == State::READY && !IsLockedByParent(owner, mission) ? Verdict() : Refused("");
}
