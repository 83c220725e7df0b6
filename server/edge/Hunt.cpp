#include <algorithm>

#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "net/messages/units.pb.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Habits.h"

namespace {

constexpr float giveUpAfter = 14;  // units of way from its home
constexpr float besideIt = 0.8f;   // the share of its reach to which it comes near
constexpr double swing = 0.5;      // seconds that a blow takes

float Notices(const EdgeUnit& unit) {
  if (unit.nature.isCalled) return INFINITY;
  const ResourceUnit* known = ResourceUnit::Get(unit.record->data_id());
  return known ? known->awareDistance : 4;
}

// Who watches or has lost the line is left alone.
bool IsPrey(const EdgeUnit& hunter, const EdgeUnit* one) {
  const bool isAway = one && !one->player && one->record->has_player_id();
  if (!one || isAway || one->record->dead() || one->record->team_tag() == Constants::TeamTag::NEUTRAL) return false;
  return hunter.nature.isCalled || Distance(one->position, hunter.nature.home) < giveUpAfter;
}

EdgeUnit* FindPrey(EdgeRoom& room, EdgeUnit& unit) {
  EdgeUnit* prey = room.Find(unit.preyID);
  if (IsPrey(unit, prey)) return prey;
  if (std::exchange(unit.preyID, 0) && !unit.nature.isCalled) {  // back home, where it forgets its wounds
    unit.Heal();
    room.UpdateUnit(unit);
    room.WalkTo(unit, unit.nature.home);
    unit.restUntil = room.time + 1;
  }
  float distance = Notices(unit);
  std::vector<EdgeUnit*> all = room.Guarded();
  for (const EdgePlayer* player : room.Players()) all.push_back(player->unit);
  for (EdgeUnit* candidate : all) {
    float one = Distance(candidate->position, unit.position);
    if (one >= distance || !IsPrey(unit, candidate)) continue;
    prey = candidate;
    distance = one;
    unit.preyID = prey->ID();
  }
  return unit.preyID ? prey : nullptr;
}

// One that it can use now, at that distance; null when there is none.
const ResourceSkill* ReadySkill(const EdgeRoom& room, EdgeUnit& unit, float distance) {
  const ResourceUnit* known = ResourceUnit::Get(unit.record->data_id());
  if (!known) return nullptr;
  for (int id : known->equipSkills) {
    const ResourceSkill* skill = ResourceSkill::Get(id);
    if (skill && room.time >= unit.readyAt[id] && distance <= skill->awareDistance) return skill;
  }
  return nullptr;
}

float Reach(const EdgeUnit& unit) {
  const ResourceUnit* known = ResourceUnit::Get(unit.record->data_id());
  const ResourceSkill* skill =
      known && !known->equipSkills.empty() ? ResourceSkill::Get(known->equipSkills[0]) : nullptr;
  return skill ? std::max(skill->awareDistance, known->minChaseDistance) : 1;
}

// Each comes from a side of its own, so that they don't stand in one place.
void Chase(EdgeRoom& room, EdgeUnit& unit, const EdgeUnit& prey) {
  constexpr float spread = 1.2f;
  Vec2 heading = unit.velocity == Vec2() ? unit.position : unit.goal;
  if (Distance(heading, prey.position) <= Reach(unit)) return;
  Vec2 way = (unit.position - prey.position).Normalized();
  float angle = std::atan2(way.y, way.x) + spread * std::sin(float(unit.ID()) * 2.4f);
  room.WalkTo(unit, prey.position + Vec2{std::cos(angle), std::sin(angle)} * (Reach(unit) * besideIt));
}

// Who runs away is awaited where the way leads.
Vec2 Ahead(const EdgeRoom& room, const EdgeUnit& unit, const EdgeUnit& prey, const ResourceSkill& skill) {
  const bool flees = Dot(prey.velocity, prey.position - unit.position) > 0;
  return flees ? room.Inside(prey.position + prey.velocity * (skill.shotDelay + skill.time)) : prey.position;
}

}  // namespace

void Hunt(EdgeRoom& room, EdgeUnit& unit) {
  bool wasHunting = unit.preyID;
  EdgeUnit* prey = FindPrey(room, unit);
  if (!prey) return Wander(room, unit);
  if (!wasHunting) unit.restUntil = room.time;
  if (room.time < unit.restUntil || unit.record->move_speed() <= 0) return;
  float distance = Distance(prey->position, unit.position);
  if (const ResourceSkill* skill = ReadySkill(room, unit, distance))
    Cast(room, unit, *prey, *skill);
  else
    Chase(room, unit, *prey);
}

void Cast(EdgeRoom& room, EdgeUnit& unit, const EdgeUnit& prey, const ResourceSkill& skill) {
  room.WalkTo(unit, unit.position);
  room.LookAt(unit, prey.position);
  float pause = skill.fixedCoolTime.Get(1) > 0 ? skill.fixedCoolTime.Get(1) : skill.coolTime.Get(1);
  unit.readyAt[skill.id] = room.time + std::max(pause, 1.0f) * Utility::GetRandomRange(room.luck, 1, 1.3f);
  unit.restUntil = room.time + swing + skill.shotDelay;

  network::UnitShotSkill& use = *room.News().add_unit_shot_skills();
  use.set_unit_id(unit.ID());
  use.set_data_skill_id(skill.id);
  use.set_target_unit_id(prey.ID());
  use.set_seed(room.luck.Next());
  const Vec2 place = skill.ContainsTag(Tag::TARGET_POSITION) ? Ahead(room, unit, prey, skill) : unit.position;
  use.set_pos_x(place.x);
  use.set_pos_y(place.y);
  use.set_dir_x(unit.facing.x);
  use.set_dir_y(unit.facing.y);
}

void Recover(EdgeRoom& room, EdgeUnit& unit) {
  if (room.time < unit.restUntil) return;
  unit.restUntil = room.time + 1;
  network::TUnit& record = *unit.record;
  int64_t hp = std::min(record.hp() + int64_t(unit.Stat(UnitStat::HP_REGEN)), record.max_hp()),
          mp = std::min(record.mp() + int64_t(unit.Stat(UnitStat::MP_REGEN)), record.max_mp());
  if (hp == record.hp() && mp == record.mp()) return;
  record.set_hp(hp);
  record.set_mp(mp);
  *room.News().add_unit_part_updates()->mutable_unit() = unit.Vitals();
}
