#include "server/edge/Pets.h"

#include <algorithm>
#include <cmath>

#include "core/Clock.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "net/messages/units.pb.h"
#include "rules/PetNumbers.h"
#include "server/Accounts.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Habits.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Stats.h"
#include "server/world/pets/PetSlots.h"

namespace {

constexpr int anySkill = 0;  // in `readyAt`

// The pet in its slot; null when it was put back.
network::TItem* ItemOf(const EdgeUnit& owner, const EdgeUnit& pet) {
  for (network::TItem* item : CalledPets(owner.player->Me())) {
    if (item->id() == pet.nature.itemID) return item;
  }
  return nullptr;
}

// Where a pet begins, as seen from its owner: each slot has a place of its own.
Vec2 PlaceOf(const EdgeUnit& owner, const network::TItem& pet) {
  switch (SlotOf(owner.player->Me(), pet)) {
    case 1:
      return {-2.9f, 0.5f};
    case 2:
      return {2.6f, 1.5f};
    case -2:
      return {-2.3f, -1.4f};
    default:
      return {1.9f, -0.3f};
  }
}

// It stays on its side, also when its owner turns round, until that has overtaken it.
Vec2 PlaceBeside(const EdgeUnit& owner, const network::TItem& pet, Vec2 from) {
  const Vec2 place = PlaceOf(owner, pet);
  return owner.position + Vec2{from.x >= owner.position.x ? std::abs(place.x) : -std::abs(place.x), place.y};
}

// Null unless its owner still has it.
const network::TItem* WeaponOf(const EdgeUnit& owner, const network::TItem& item) {
  const int dataID = item.option().pet_option().equip_item_data_id();
  const network::TItem* weapon = dataID > 0 ? owner.player->Me().FindItemByDataID(dataID) : nullptr;
  return weapon && weapon->level() > 0 ? weapon : nullptr;
}

// Its strength follows that of its owner.
void TakeSheet(EdgeRoom& room, EdgeUnit& pet, const EdgeUnit& owner, const network::TItem& item) {
  constexpr float mends = 0.02f;  // of its health, in a second
  const PetSheet sheet = PetSheetOf(item, owner.stats);
  std::vector<float> stats(sheet.begin(), sheet.end());
  AddWeapon(stats, WeaponOf(owner, item));
  stats[size_t(UnitStat::MOVE_SPEED)] = pet.nature.speed;
  stats[size_t(UnitStat::HP_REGEN)] += mends * sheet[size_t(UnitStat::HP)];
  const int level = std::max(item.level(), 1);
  const uint32_t team = owner.record->team_tag();
  if (stats == pet.stats && level == pet.record->level() && team == pet.record->team_tag()) return;
  const bool wasWhole = pet.record->hp() >= pet.record->max_hp();
  pet.stats = std::move(stats);
  pet.record->set_level(level);
  pet.record->set_team_tag(team);
  pet.TakeStats();
  if (wasWhole) pet.Heal();
  room.UpdateUnit(pet);
}

// At the nearest monster: with its own skill, that of its charm or that of its weapon, whichever is ready.
bool Strike(EdgeRoom& room, EdgeUnit& pet, const EdgeUnit& owner, const network::TItem& item) {
  constexpr double pause = 0.6;  // seconds between two of them
  const network::TItem* weapon = WeaponOf(owner, item);
  const ResourceItem* arms = weapon ? ResourceItem::Get(weapon->data_id()) : nullptr;
  const bool onlyComesAlong = !owner.player || !owner.player->IsPlayed();  // its hits would be for a client to report
  if (onlyComesAlong || IsHungry(item) || owner.record->dead() || room.time < pet.readyAt[anySkill]) return false;
  for (int id : {PetSkillOf(item), CharmSkillOf(item), arms ? int(arms->defaultSkillID) : 0}) {
    const ResourceSkill* skill = id > 0 ? ResourceSkill::Get(id) : nullptr;
    if (!skill || room.time < pet.readyAt[id]) continue;
    std::vector<EdgeUnit*> monsters = room.Monsters();
    std::erase_if(monsters, [&](EdgeUnit* one) { return owner.player && LeavesAlone(room, *one, *owner.player); });
    auto distanceTo = [&](const EdgeUnit* monster) { return Distance(monster->position, pet.position); };
    auto nearest = std::ranges::min_element(monsters, {}, distanceTo);
    if (nearest == monsters.end() || distanceTo(*nearest) > skill->awareDistance) continue;
    Cast(room, pet, **nearest, *skill);
    pet.readyAt[anySkill] = room.time + pause;
    return true;
  }
  return false;
}

// It keeps pace, and makes up for the rest the faster the farther it is behind.
void Follow(EdgeRoom& room, EdgeUnit& pet) {
  constexpr float pace = 0.7f, catchingUp = 1.5f, nearEnough = 0.5f;
  EdgeUnit* owner = OwnerOf(room, pet);
  const network::TItem* item = owner ? ItemOf(*owner, pet) : nullptr;
  if (!item) return room.Remove(pet);
  TakeSheet(room, pet, *owner, *item);
  Recover(room, pet);
  if (Strike(room, pet, *owner, *item)) return;
  Vec2 velocity = owner->velocity * pace + (PlaceBeside(*owner, *item, pet.position) - pet.position) * catchingUp;
  if (velocity.Length() < nearEnough) {
    room.WalkTo(pet, pet.position);
    if (room.time >= pet.readyAt[anySkill]) room.LookAt(pet, owner->position);
    return;
  }
  room.WalkTo(pet, pet.position + velocity);
  pet.velocity = pet.goal - pet.position;
}

}  // namespace

void CallPets(EdgeRoom& room, EdgeUnit& owner) {
  if (MapOf(room).ContainsTag(Tag::NO_PET)) return;
  bool isSomeNew = false;
  for (const network::TItem* item : CalledPets(owner.player->Me())) {
    const ResourceItem* kind = ResourceItem::Get(item->data_id());
    int64_t& unitID = owner.pets[item->id()];
    if (!kind || IsDead(*item) || room.Find(unitID)) continue;
    const Inhabitant pet{.dataID = kind->unitID,
                         .team = owner.record->team_tag(),
                         .level = std::max(item->level(), 1),
                         .habit = Follow,
                         .speed = owner.record->move_speed(),
                         .flies = true,
                         .ownerID = owner.record->player_id(),
                         .itemID = item->id(),
                         .genes = item->option().pet_option().genes()};
    unitID = room.Add(pet, owner.position + PlaceOf(owner, *item)).ID();
    isSomeNew = true;
  }
  if (isSomeNew) room.Refresh(*owner.player);  // they make their owner stronger
}

void LosePet(EdgeRoom& room, EdgeUnit& pet) {
  constexpr double falls = 0.8;  // seconds
  room.After(falls, [&room, id = pet.ID()] {
    if (EdgeUnit* dead = room.Find(id)) room.Remove(*dead);
  });
  const ResourceUnit* kind = ResourceUnit::Get(pet.nature.dataID);
  EdgeUnit* owner = OwnerOf(room, pet);
  network::TItem* called = owner ? ItemOf(*owner, pet) : nullptr;
  if (!kind || !called) return;
  const double returnsAt = Utility::GetSystemTime() + kind->deadRespawnDelay;
  for (network::TItem* record : {called, owner->player->Me().FindItem(called->id())}) {
    if (record) record->mutable_option()->mutable_pet_option()->set_respawn_at(returnsAt);
  }
  room.Refresh(*owner->player);
}

EdgeUnit* OwnerOf(const EdgeRoom& room, const EdgeUnit& pet) {
  for (const EdgePlayer* player : room.Players()) {
    if (IsOrBelongsTo(pet, *player->unit)) return player->unit;
  }
  return nullptr;
}

bool IsOrBelongsTo(const EdgeUnit& unit, const EdgeUnit& owner) {
  auto called = owner.pets.find(unit.nature.itemID);
  return &unit == &owner || (called != owner.pets.end() && called->second == unit.ID());
}
