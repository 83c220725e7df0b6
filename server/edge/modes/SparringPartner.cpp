#include "server/edge/modes/SparringPartner.h"

#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "net/messages/units.pb.h"
#include "rules/Items.h"
#include "server/Accounts.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Fight.h"
#include "server/edge/Habits.h"
#include "server/edge/Weapons.h"
#include "server/world/account/Residents.h"

SparringPartner::SparringPartner(EdgeRoom& room, EdgePlayer& guest) : player(guest.servers) {
  auto distance = [&](Account* one) {
    return std::abs(one->Player().public_().level() - guest.Me().Player().public_().level());
  };
  const std::vector<Account*> residents = Residents(guest.servers);
  player.account = *std::ranges::min_element(residents, {}, distance);
  for (const network::TItem& item : player.Me().Player().game().equip_items()) {
    if (const ResourceItem* row = GetData(item)) weapons.push_back({item.id(), row->defaultSkillID});
  }
  weapons.push_back({0, bareHands});
  room.Enter(player, guest.Unit().position + Vec2{1.8f, 1});
  player.Unit().goal = player.Unit().position;
  player.Unit().nature.habit = [](EdgeRoom&, EdgeUnit&) {};  // it is led from here
}

SparringPartner::~SparringPartner() {
  if (player.room) player.room->Leave(player);
}

// With the first weapon that is ready and reaches that far, else nearer, and never quite straight on.
void SparringPartner::Fight(EdgeUnit& foe) {
  constexpr float shortest = 2, side = 1.5f;
  EdgeUnit& unit = player.Unit();
  const float distance = Distance(unit.position, foe.position);
  if (player.Room().time < restUntil || unit.record->dead() || foe.record->dead()) return;
  for (const Weapon& weapon : weapons) {
    const ResourceSkill* skill = ResourceSkill::Get(weapon.skillID);
    if (skill && player.Room().time >= unit.readyAt[skill->id] && distance <= std::max(skill->awareDistance, shortest))
      return Throw(weapon, foe);
  }
  if (unit.velocity != Vec2()) return;
  const Vec2 way = (foe.position - unit.position).Normalized();
  const float sign = std::fmod(player.Room().time, 4.0) < 2 ? side : -side;
  player.Room().WalkTo(unit, unit.position + way * std::max(distance - shortest, 0.0f) + Vec2{-way.y, way.x} * sign);
}

// It hits who is still about where it was aimed.
void SparringPartner::Throw(const Weapon& weapon, EdgeUnit& foe) {
  constexpr double flight = 0.35, pause = 0.7;  // seconds
  constexpr float width = 0.9f;
  EdgeRoom& room = player.Room();
  EdgeUnit& unit = player.Unit();
  Cast(room, unit, foe, *ResourceSkill::Get(weapon.skillID));
  restUntil = room.time + pause;
  room.After(flight, [&room, weapon, unitID = unit.ID(), foeID = foe.ID(), aim = foe.position] {
    EdgeUnit *thrower = room.Find(unitID), *target = room.Find(foeID);
    if (!thrower || !target || target->record->dead() || Distance(target->position, aim) > width) return;
    Strike(room, *thrower, *target, weapon.skillID, thrower->player->Me().FindItem(weapon.itemID));
  });
}
