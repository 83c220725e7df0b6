#include <algorithm>
#include <cmath>

#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "net/messages/field.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Habits.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Locals.h"
#include "server/edge/residents/Resident.h"

using Utility::GetRandomRange;

namespace {

constexpr float giveUpAfter = 14;      // units of way from its home
constexpr float besideIt = 0.8f;       // the share of its reach to which it comes near
constexpr double swing = 0.5;          // seconds that a blow takes,
constexpr double untilNextBlow = 0.9;  // and that the many of a hunting field leave between theirs,
constexpr double makeRoom = 4;         // or after that of a boss

float Notices(const EdgeUnit& unit) {
  constexpr float minding = 4;  // its own business, in its nest
  if (unit.nature.isCalled) return INFINITY;
  if (unit.nature.isOfNest) return minding;
  const ResourceUnit* known = ResourceUnit::Get(unit.record->data_id());
  return known ? known->awareDistance : 4;
}

// Who watches, has lost the line or is at peace with it is left alone.
bool IsPrey(const EdgeUnit& hunter, const EdgeUnit* one) {
  const bool isAway = one && !one->player && one->record->has_player_id();
  if (!one || isAway || one->record->dead() || AreAllies(*hunter.record, *one->record)) return false;
  const Vec2 from = hunter.nature.roams ? hunter.position : hunter.nature.home;
  return hunter.nature.isCalled || Distance(one->position, from) < giveUpAfter;
}

// Whom one of its nest goes for
EdgeUnit* PreyOfNest(EdgeRoom& room, const EdgeUnit& unit) {
  for (const EdgeUnit* mate : room.Monsters()) {
    if (mate->nature.home == unit.nature.home && mate->strikes) return room.Find(mate->preyID);
  }
  return nullptr;
}

// Another one of those who fight it
EdgeUnit* FindFoe(EdgeRoom& room, const EdgeUnit& boss) {
  for (const EdgePlayer* one : room.Players())
    if (boss.hitBy.contains(one->Me().Player().id()) && IsPrey(boss, one->unit)) return one->unit;
  return nullptr;
}

EdgeUnit* FindPrey(EdgeRoom& room, EdgeUnit& unit) {
  EdgeUnit* prey = room.Find(unit.preyID);
  if (IsPrey(unit, prey)) return prey;
  if (unit.nature.roams && (prey = FindFoe(room, unit))) {
    unit.preyID = prey->ID();
    return prey;
  }
  if (std::exchange(unit.preyID, 0) && !unit.nature.isCalled) {  // back home, where it forgets its wounds
    unit.Heal();
    room.UpdateUnit(unit);
    room.WalkTo(unit, unit.nature.roams ? unit.position : unit.nature.home);
    unit.restUntil = room.time + 1;
  }
  if (unit.nature.isOfNest && IsPrey(unit, prey = PreyOfNest(room, unit))) {
    unit.preyID = prey->ID();
    return prey;
  }
  float distance = Notices(unit);
  std::vector<EdgeUnit*> all = room.Guarded();
  for (const EdgePlayer* player : room.Players())
    if (!LeavesAlone(room, unit, *player)) all.push_back(player->unit);
  for (EdgeUnit* candidate : all) {
    float one = Distance(candidate->position, unit.position);
    if (one >= distance || !IsPrey(unit, candidate)) continue;
    prey = candidate;
    distance = one;
    unit.preyID = prey->ID();
  }
  return unit.preyID ? prey : nullptr;
}

Vec2 HeadingOf(const EdgeUnit& unit) { return unit.velocity == Vec2() ? unit.position : unit.goal; }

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

Vec2 Direction(float angle) { return {std::cos(angle), std::sin(angle)}; }

// The angle at which it comes: each from a side of its own.
float SideOf(const EdgeUnit& unit, const EdgeUnit& prey) {
  constexpr float spread = 1.2f;
  const Vec2 way = unit.position - prey.position;
  return std::atan2(way.y, way.x) + spread * std::sin(float(unit.ID()) * 2.4f);
}

// Of many, each also has a place of its own.
Vec2 PlaceAround(EdgeRoom& room, const EdgeUnit& unit, const EdgeUnit& prey, float distance) {
  constexpr float ownRoom = 1.4f, turn = 0.5f;
  constexpr int tries = 12;
  const std::vector<EdgeUnit*> others = room.Monsters();
  const float from = SideOf(unit, prey);
  auto isFree = [&](Vec2 place) {
    return room.place.IsFree(place) && std::ranges::none_of(others, [&](const EdgeUnit* other) {
             return other != &unit && Distance(HeadingOf(*other), place) < ownRoom;
           });
  };
  for (int i = 0; i < tries; i++) {
    const float beside = turn * float((i + 1) / 2) * (i % 2 == 0 ? 1 : -1);
    const Vec2 place = room.place.Inside(prey.position + Direction(from + beside) * distance);
    if (isFree(place)) return place;
  }
  return prey.position + Direction(from) * distance;
}

void Chase(EdgeRoom& room, EdgeUnit& unit, const EdgeUnit& prey) {
  if (Distance(HeadingOf(unit), prey.position) <= Reach(unit)) return;
  const float distance = Reach(unit) * besideIt;
  room.WalkTo(unit, unit.nature.isOfNest ? PlaceAround(room, unit, prey, distance)
                                         : prey.position + Direction(SideOf(unit, prey)) * distance);
}

// --- Many together, as on a hunting field

// Nobody could fight all of them, and they leave the way to who hunts them.
bool IsItsTurn(EdgeRoom& room, EdgeUnit& unit, const EdgeUnit& prey) {
  constexpr int atOnce = 3;
  constexpr float bold = 5.5f;
  if (!unit.nature.isOfNest || unit.strikes) return true;
  if (Distance(unit.position, prey.position) > bold) return false;
  auto isStriking = [&](const EdgeUnit* one) { return one->strikes && one->preyID == prey.ID(); };
  unit.strikes = std::ranges::count_if(room.Monsters(), isStriking) < atOnce;
  return unit.strikes;
}

// Until then it goes round its prey, in sight and out of reach.
void Prowl(EdgeRoom& room, EdgeUnit& unit, const EdgeUnit& prey) {
  constexpr float reach = 6.5f, nearest = 6.8f, farthest = 8.5f, lost = 10;
  const float distance = Distance(HeadingOf(unit), prey.position);
  const bool isWellOff = distance > reach && distance < lost;
  if (unit.velocity != Vec2() && isWellOff) return;
  if (room.time < unit.restUntil && isWellOff) return room.LookAt(unit, prey.position);
  room.WalkTo(unit, PlaceAround(room, unit, prey, GetRandomRange(room.luck, nearest, farthest)));
  unit.restUntil = room.time + GetRandomRange(room.luck, 1, 4);
}

// Some of those that are badly hurt run, once.
bool Flees(EdgeRoom& room, EdgeUnit& unit, const EdgeUnit& prey) {
  constexpr float hurt = 0.4f, share = 0.4f, way = 4;
  constexpr double seconds = 1.5;
  if (room.time < unit.fleesUntil) return true;
  const bool isHurt = float(unit.record->hp()) < hurt * float(unit.record->max_hp());
  if (!unit.nature.isOfNest || !isHurt || unit.fleesUntil > 0) return false;
  unit.fleesUntil = 1;
  if (GetRandomRange(room.luck, 0, 1) > share) return false;
  unit.fleesUntil = room.time + seconds;
  unit.strikes = false;
  room.WalkTo(unit, unit.position + (unit.position - prey.position).Normalized() * way);
  return true;
}

// Who runs away is awaited where the way leads.
Vec2 Ahead(const EdgeRoom& room, const EdgeUnit& unit, const EdgeUnit& prey, const ResourceSkill& skill) {
  const bool flees = Dot(prey.velocity, prey.position - unit.position) > 0;
  return flees ? room.place.Inside(prey.position + prey.velocity * (skill.shotDelay + skill.time)) : prey.position;
}

void Roam(EdgeRoom& room, EdgeUnit& unit) {
  constexpr float stretch = 8, inSight = 9;
  if (unit.velocity != Vec2() || room.time < unit.restUntil || room.Players().empty()) return;
  const size_t any = size_t(GetRandomRange(room.luck, 0, float(room.Players().size()) - 0.01f));
  const EdgePlayer& player = *room.Players()[any];
  if (!player.IsPlayed() || AreAllies(*player.unit->record, *unit.record)) return;
  const Vec2 way = player.unit->position - unit.position;
  const float length = std::min(way.Length() - (LeavesAlone(room, unit, player) ? inSight : 0), stretch);
  if (length > 0) room.WalkTo(unit, unit.position + way.Normalized() * length);
  unit.restUntil = room.time + unit.nature.rest;
}

// Who has found no way back lives where it is: else it would give up at each blow and forget its wounds. Behind a wall
// nobody gets at it, and another one comes in its place: else Auto would go for it for ever.
void SettleWhenLost(EdgeRoom& room, EdgeUnit& unit) {
  constexpr float far = 5;
  const bool isLost = unit.velocity == Vec2() && Distance(unit.position, unit.nature.home) > far;
  if (!unit.nature.isOfNest || !isLost) return;
  const bool isOut = room.run->locals->GetWays().Find(unit.position, room.place.entrance).empty();
  isOut ? room.Remove(unit) : void(unit.nature.home = unit.position);
}

void Idle(EdgeRoom& room, EdgeUnit& unit) {
  if (unit.nature.roams) return Roam(room, unit);
  SettleWhenLost(room, unit);
  if (unit.isGone) return;
  unit.nature.isOfNest ? LiveInNest(room, unit) : Wander(room, unit);
}

}  // namespace

bool LeavesAlone(const EdgeRoom& room, const EdgeUnit& boss, const EdgePlayer& player) {
  if (AreAllies(*boss.record, *player.unit->record)) return true;
  const int beaten = room.run->map.conquerAchievementID;
  return boss.nature.roams && beaten != 0 && !HasAchieved(player.Me(), beaten) &&
         !boss.hitBy.contains(player.Me().Player().id());
}

void Hunt(EdgeRoom& room, EdgeUnit& unit) {
  bool wasHunting = unit.preyID;
  EdgeUnit* prey = FindPrey(room, unit);
  if (!prey) return Idle(room, unit);
  if (!wasHunting) unit.restUntil = room.time, unit.strikes = false;
  if (Flees(room, unit, *prey)) return;
  if (!IsItsTurn(room, unit, *prey)) return Prowl(room, unit, *prey);
  if (room.time < unit.restUntil || unit.record->move_speed() <= 0) return;
  float distance = Distance(prey->position, unit.position);
  const ResourceSkill* skill = ReadySkill(room, unit, distance);
  if (!skill || (unit.nature.isOfNest && room.time < prey->sparedUntil)) return Chase(room, unit, *prey);
  Cast(room, unit, *prey, *skill);
  prey->sparedUntil = room.time + (unit.nature.isOfNest ? untilNextBlow : makeRoom);
  unit.strikes = false;  // and lets another one have its turn
}

void Cast(EdgeRoom& room, EdgeUnit& unit, const EdgeUnit& prey, const ResourceSkill& skill) {
  room.WalkTo(unit, unit.position);
  room.LookAt(unit, prey.position);
  float pause = skill.fixedCoolTime.Get(1) > 0 ? skill.fixedCoolTime.Get(1) : skill.coolTime.Get(1);
  unit.readyAt[skill.id] = room.time + std::max(pause, 1.0f) * GetRandomRange(room.luck, 1, 1.3f);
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
  const bool isResident = prey.player && !prey.player->IsPlayed();
  if (isResident && unit.IsMonster()) static_cast<Resident*>(prey.player)->Expect(unit, skill);
}

void Recover(EdgeRoom& room, EdgeUnit& unit) {
  if (room.time < unit.restUntil) return;
  unit.restUntil = room.time + 1;
  // Of 0.2 a second every fifth one brings 1.
  auto brings = [&, second = std::floor(room.time)](UnitStat stat) {
    const double each = unit.Stat(stat);
    return int64_t(each * (second + 1)) - int64_t(each * second);
  };
  network::TUnit& record = *unit.record;
  int64_t hp = std::min(record.hp() + brings(UnitStat::HP_REGEN), record.max_hp()),
          mp = std::min(record.mp() + brings(UnitStat::MP_REGEN), record.max_mp());
  if (hp == record.hp() && mp == record.mp()) return;
  record.set_hp(hp);
  record.set_mp(mp);
  if (unit.nature.ownerID != 0) return room.UpdateUnit(unit);  // its owner's button follows whole records alone
  *room.News().add_unit_part_updates()->mutable_unit() = unit.Vitals();
}
