#include "server/edge/HitLimits.h"

#include <algorithm>

#include "data/ResourceBuff.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "rules/Shots.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Weapons.h"

namespace {

bool SetsOff(const ResourceSkill* skill, int otherID, int depth = 0) {
  constexpr int deepest = 8;
  if (!skill || depth > deepest) return false;
  if (skill->id == otherID) return true;
  auto leadsThere = [&](const UseSkill& next) { return SetsOff(ResourceSkill::Get(next.id), otherID, depth + 1); };
  return std::ranges::any_of(skill->useSkills, leadsThere) ||
         std::ranges::any_of(skill->consecutiveUseSkills, leadsThere);
}

// Those that no weapon carries. What pets cast the server has decided.
std::vector<int> SkillsWithoutWeapon(const EdgeRoom& room, const EdgeUnit& attacker) {
  std::vector<int> all;
  if (!attacker.player) {
    for (auto& [id, time] : attacker.readyAt) all.push_back(id);
    return all;
  }
  all.push_back(room.run->map.enemyOverlapSkillID);
  for (const network::TBuff& buff : attacker.record->buffs().buffs()) {
    const ResourceBuff* row = ResourceBuff::Get(buff.data_id());
    for (const UseSkill& use : row ? row->useSkills : List<UseSkill>()) all.push_back(use.id);
  }
  return all;
}

// The one that was cast, when this is what it left behind; null for what the attacker cannot cast.
const ResourceSkill* CastFor(const EdgeRoom& room, const EdgeUnit& attacker, const ResourceSkill& skill) {
  const ResourceItem* weapon = attacker.player ? ResourceItem::Get(skill.defaultItemID) : nullptr;
  if (weapon) {
    const bool isLent = room.run->lendsWeapons || std::ranges::count(room.run->map.eventWeaponIDs, weapon->id) > 0;
    if (!isLent && !WeaponOf(attacker, &skill)) return nullptr;
    const bool isCast = !skill.coolTime.Empty() || !skill.fixedCoolTime.Empty();
    const ResourceSkill* usual = ResourceSkill::Get(weapon->defaultSkillID);
    return isCast || !usual ? &skill : usual;
  }
  for (int id : SkillsWithoutWeapon(room, attacker)) {
    if (SetsOff(ResourceSkill::Get(id), skill.id)) return ResourceSkill::Get(id);
  }
  return nullptr;
}

float ReachOf(const ResourceSkill& skill, const network::TItem* weapon) {
  const int faster = weapon ? weapon->option().shuriken_option().velocity() : 0;
  const ResourceItem* row = faster > 0 ? ResourceItem::Get(weapon->data_id()) : nullptr;
  const float velocity = skill.velocity + (row ? row->shurikenOptionVelocityDelta.Get(faster) : 0);
  return std::max({skill.hitRange, skill.awareDistance, velocity * skill.time});
}

float SecondsBetween(const ResourceSkill& cast, const EdgeUnit& attacker, int level) {
  constexpr float shortest = 0.1f;
  const float seconds = CoolTimeOf(cast, level, attacker.record->cooltime_percent());
  return std::max(seconds > 0 ? seconds : attacker.record->attack_interval(), shortest);
}

// Of one cast, on one target
float MostHits(const ResourceSkill& cast, const ResourceSkill& skill, const EdgeUnit& attacker,
               const network::TItem* weapon, int level) {
  constexpr float early = 0.9f;  // clients count in frames
  auto shotsOf = [&](const ResourceSkill& one) {
    return CountShots(one, level, attacker.record->multi_shot_cnt(),
                      weapon ? &weapon->option().shuriken_option() : nullptr,
                      weapon ? &weapon->option().ultimate_shuriken_option() : nullptr);
  };
  const float touches = skill.interval > 0 ? 1 + skill.time / (early * skill.interval) : 1;
  return float(std::max(shotsOf(cast), shotsOf(skill))) * touches;
}

}  // namespace

bool CanHit(const EdgeRoom& room, const EdgeUnit& attacker, EdgeUnit& target, int skillID,
            const network::TItem* weapon) {
  constexpr float leeway = 5;      // for the size of units, and for how far they go until it is reported
  constexpr double savedUp = 1.5;  // seconds: reports come late and together
  const ResourceSkill* skill = ResourceSkill::Get(skillID);
  const ResourceSkill* cast = skill ? CastFor(room, attacker, *skill) : nullptr;
  if (!cast) return false;
  const float reach = std::max(ReachOf(*cast, weapon), ReachOf(*skill, weapon)) + leeway;
  if (Distance(attacker.position, target.position) > reach) return false;

  const int level = weapon ? std::max(weapon->level(), 1) : 1;
  const double seconds = SecondsBetween(*cast, attacker, level);
  double& paidUntil = target.hitsPaidUntil[{attacker.ID(), skillID}];
  if (paidUntil > room.time + seconds + savedUp) return false;
  paidUntil = std::max(paidUntil, room.time) + seconds / MostHits(*cast, *skill, attacker, weapon, level);
  return true;
}
