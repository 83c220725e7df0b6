#include "server/edge/Pets.h"

#include <algorithm>

#include "core/Clock.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "net/messages/units.pb.h"
#include "server/Accounts.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Habits.h"
#include "server/world/pets/PetSlots.h"

namespace {

// Null when that has left.
EdgeUnit* OwnerOf(const EdgeRoom& room, const EdgeUnit& pet) {
  for (const EdgePlayer* player : room.Players()) {
    if (IsOrBelongsTo(pet, *player->unit)) return player->unit;
  }
  return nullptr;
}

// The pet in its slot; null when it was put back.
network::TItem* ItemOf(const EdgeUnit& owner, const EdgeUnit& pet) {
  for (network::TItem* item : CalledPets(owner.player->Me())) {
    if (item->id() == pet.nature.itemID) return item;
  }
  return nullptr;
}

// On the side from which it comes, so that it does not cross over whenever its owner turns round.
Vec2 PlaceBeside(const EdgeUnit& owner, Vec2 from) {
  constexpr Vec2 beside{1.9f, -0.3f};
  return owner.position + Vec2{from.x >= owner.position.x ? beside.x : -beside.x, beside.y};
}

// It keeps pace, and makes up for the rest the faster the farther it is behind.
void Follow(EdgeRoom& room, EdgeUnit& pet) {
  constexpr float pace = 0.7f, catchingUp = 1.5f, nearEnough = 0.5f;
  EdgeUnit* owner = OwnerOf(room, pet);
  if (!owner || !ItemOf(*owner, pet)) return room.Remove(pet);
  Recover(room, pet);
  Vec2 velocity = owner->velocity * pace + (PlaceBeside(*owner, pet.position) - pet.position) * catchingUp;
  if (velocity.Length() < nearEnough) {
    room.WalkTo(pet, pet.position);
    return room.LookAt(pet, owner->position);
  }
  room.WalkTo(pet, pet.position + velocity);
  pet.velocity = pet.goal - pet.position;
}

}  // namespace

void CallPets(EdgeRoom& room, EdgeUnit& owner) {
  const ResourceMap* map = ResourceMap::Get(room.place.mapID);
  if (map && map->ContainsTag(Tag::NO_PET)) return;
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
                         .itemID = item->id()};
    unitID = room.Add(pet, PlaceBeside(owner, owner.position)).ID();
  }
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
  called->mutable_option()->mutable_pet_option()->set_respawn_at(Utility::GetSystemTime() + kind->deadRespawnDelay);
  if (network::TItem* owned = owner->player->Me().FindItem(called->id())) *owned = *called;
}

bool IsOrBelongsTo(const EdgeUnit& unit, const EdgeUnit& owner) {
  auto called = owner.pets.find(unit.nature.itemID);
  return &unit == &owner || (called != owner.pets.end() && called->second == unit.ID());
}
