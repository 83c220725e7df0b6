#include "server/edge/residents/Resident.h"

#include <algorithm>

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "net/Envelope.h"
#include "net/messages/field.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "rules/Items.h"
#include "rules/Shots.h"
#include "server/LocalServers.h"
#include "server/accounts.pb.h"
#include "server/edge/Fight.h"
#include "server/edge/Habits.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Weapons.h"
#include "server/edge/residents/Locals.h"
#include "server/world/account/Residents.h"
#include "server/world/social/Social.h"

using Utility::GetRandomRange;

// Of one throw, on somebody who stands in its way
static int HitsOf(const network::TItem* weapon, int skillID) {
  if (!weapon) return 1;
  const float each = ResourceSkill::Get(skillID)->param1.Get(std::max(weapon->level(), 1)) / 100;
  return std::max(int(Ratio(UseOf(*weapon).force, each)), 1);
}

static int ShotsOf(const EdgeUnit& thrower, const network::TItem* weapon, int skillID) {
  const int level = weapon ? std::max(weapon->level(), 1) : 1;
  return CountShots(*ResourceSkill::Get(skillID), level, thrower.record->multi_shot_cnt(),
                    weapon ? &weapon->option().shuriken_option() : nullptr,
                    weapon ? &weapon->option().ultimate_shuriken_option() : nullptr);
}

Resident::Resident(LocalServers& servers, EdgeRoom& room, Account& one, Vec2 place) : EdgePlayer(servers) {
  account = &one;
  for (const network::TItem& item : one.Player().game().equip_items()) {
    if (const ResourceItem* row = GetData(item)) weapons.push_back({item.id(), row->defaultSkillID});
  }
  weapons.push_back({0, bareHands});
  one.Player().mutable_public_()->set_online(true);
  room.Enter(*this, place);
  constexpr float shortest = 180, longest = 540;  // seconds
  leavesAt = room.time + GetRandomRange(room.luck, shortest, longest);
  unit->goal = unit->position;
  unit->nature.habit = [](EdgeRoom&, EdgeUnit& body) {
    auto& self = static_cast<Resident&>(*body.player);
    self.FollowWay();
    self.Live();
  };
}

Resident::~Resident() {
  GoHome(*account);
  if (room) room->Leave(*this);
}

// Who has fallen is carried home.
bool Resident::IsDone() {
  constexpr double liesFor = 5;  // seconds
  if (unit->record->dead() && !std::exchange(hasFallen, true)) leavesAt = room->time + liesFor;
  return room->time >= leavesAt;
}

bool Resident::IsAboutToGo() const {
  constexpr double soon = 25;  // seconds
  return unit->record->dead() || room->time + soon >= leavesAt;
}

// --- Walking

void Resident::WalkTo(Vec2 place) {
  way = room->run->locals->GetWays().Find(unit->position, place);
  std::ranges::reverse(way);
  FollowWay();
}

// It turns the corner on the run.
void Resident::FollowWay() {
  constexpr float near = 0.6f;
  if (way.empty() || (unit->velocity != Vec2() && Distance(unit->position, unit->goal) > near)) return;
  const Vec2 next = way.back();
  way.pop_back();
  room->WalkTo(*unit, next);
}

// --- Fighting

void Resident::Fight(EdgeUnit& foe) {
  constexpr float shortest = 2, side = 1.5f;
  const float distance = Distance(unit->position, foe.position);
  if (room->time < restUntil || unit->record->dead() || foe.record->dead()) return;
  for (const Weapon& weapon : weapons) {
    const ResourceSkill* skill = ResourceSkill::Get(weapon.skillID);
    if (skill && room->time >= unit->readyAt[skill->id] && distance <= std::max(skill->awareDistance, shortest))
      return Throw(weapon, foe);
  }
  if (IsWalking()) return;
  const Vec2 ahead = (foe.position - unit->position).Normalized();
  const float sign = std::fmod(room->time, 4.0) < 2 ? side : -side;
  room->WalkTo(*unit, unit->position + ahead * std::max(distance - shortest, 0.0f) + Vec2{-ahead.y, ahead.x} * sign);
}

// It hits who is still about where it was aimed.
void Resident::Throw(const Weapon& weapon, EdgeUnit& foe) {
  constexpr double flight = 0.35, pause = 0.7;  // seconds
  constexpr float width = 0.9f;
  way.clear();
  Cast(*room, *unit, foe, *ResourceSkill::Get(weapon.skillID));
  restUntil = room->time + pause;
  room->After(flight, [room = room, weapon, unitID = unit->ID(), foeID = foe.ID(), aim = foe.position] {
    EdgeUnit *thrower = room->Find(unitID), *target = room->Find(foeID);
    if (!thrower || !thrower->player || !target || target->record->dead() || Distance(target->position, aim) > width)
      return;
    const network::TItem* item = thrower->player->Me().FindItem(weapon.itemID);
    const int shots = target->IsMonster() ? ShotsOf(*thrower, item, weapon.skillID) : HitsOf(item, weapon.skillID);
    for (int i = 0; i < shots && !target->record->dead(); i++) Strike(*room, *thrower, *target, weapon.skillID, item);
  });
}

void Resident::DrinkWhenHurt() {
  constexpr double pause = 8;  // seconds
  constexpr float badly = 0.6f;
  constexpr int potion = ItemIDs::TUTORIAL_FIRST_EQUIP_POTION;
  if (room->time < drinksAt || float(unit->record->hp()) > badly * float(unit->record->max_hp())) return;
  drinksAt = room->time + pause;
  network::UseEdgeCashItem drink;
  drink.set_data_id(potion);
  drink.set_hash(MakeSecret());
  (*account->Record().mutable_used_items())[drink.hash()] = potion;
  Ask(drink);
}

// Mostly it steps aside.
void Resident::Expect(const EdgeUnit& attacker, const ResourceSkill& skill) {
  constexpr double soonest = 0.4;
  constexpr float width = 1.3f, aside = 2.4f, alert = 0.7f;
  const Vec2 aim = unit->position, ahead = (aim - attacker.position).Normalized();
  if (GetRandomRange(room->luck, 0, 1) < alert) {
    const float sign = GetRandomRange(room->luck, -1, 1) < 0 ? -aside : aside;
    way.clear();
    room->WalkTo(*unit, room->place.Ground(aim + Vec2{-ahead.y, ahead.x} * sign));
  }
  const double lands = std::max(soonest, double(skill.shotDelay + skill.time) * 0.9);
  room->After(lands, [room = room, aim, skillID = skill.id, unitID = unit->ID(), attackerID = attacker.ID()] {
    EdgeUnit *target = room->Find(unitID), *striker = room->Find(attackerID);
    const bool isFight = target && striker && !target->record->dead() && !striker->record->dead();
    if (isFight && Distance(target->position, aim) < width) Strike(*room, *striker, *target, skillID);
  });
}

// --- Talking

void Resident::Ask(const google::protobuf::Message& request) { Handle(Utility::MakePacket(request)); }

void Resident::Show(int emotionID) {
  network::Say emotion;
  emotion.set_text("/emotion " + std::to_string(emotionID));
  Ask(emotion);
}

void Resident::Say(const std::string& textKey, const std::string& name) {
  SayInRoom(*account, room->record->id(), textKey, name);
}
