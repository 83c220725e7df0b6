/*
 * Keeps copies of called pets in the public record, in two rows of slots: one for support, one for
 * combat. CallOut first uses PutBack to clear the pet's old place, and PutBack finds it through
 * CalledPets. New accounts get their first pet the same way.
 */
#include "server/world/PetSlots.h"

#include "core/Clock.h"
#include "data/ResourceItem.h"
#include "net/messages/players.pb.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Subjects.h"

using network::TItem;

namespace {

void GiveFirstPet(Account& account) {
  constexpr int swallow = 61001, firstToSupport = -1;
  const ResourceItem* kind = ResourceItem::Get(swallow);
  if (!kind) return;
  account.Add(swallow, 1);
  TItem& pet = *account.FindItemByDataID(swallow);
  pet.set_level(1);
  // Level and fullness are set before the call, because the slot takes a copy.
  pet.mutable_option()->mutable_pet_option()->set_fullness(kind->maxFullness);
  CallOut(account, pet, firstToSupport);
}

const OnNewAccount onNewAccount{GiveFirstPet};

}  // namespace

// Negative slots are for support, positive ones for combat, counted from 1: -2 is the second
// support slot, index 1. The pet must not be a slot's own copy, which PutBack would clear first.
void CallOut(Account& account, const TItem& pet, int slot) {
  constexpr int ofEachKind = 2;
  if (slot == 0 || slot < -ofEachKind || slot > ofEachKind) throw Refusal{StatusCode::BAD_REQUEST};
  PutBack(account, pet);
  network::TPlayerPublic& known = *account.Player().mutable_public_();
  auto& slots = slot < 0 ? *known.mutable_support_pets() : *known.mutable_combat_pets();
  while (known.support_pets_size() < ofEachKind) known.add_support_pets();
  while (known.combat_pets_size() < ofEachKind) known.add_combat_pets();
  slots[std::abs(slot) - 1] = pet;
}

// Refuses for a dead pet, and so CallOut does too.
void PutBack(Account& account, const TItem& pet) {
  if (IsDead(pet)) throw Refusal{StatusCode::CANNOT_DO_NOW};
  for (TItem* called : CalledPets(account)) {
    // Cleared, not removed, so the other slot keeps its index.
    if (called->id() == pet.id()) called->Clear();
  }
}

std::vector<TItem*> CalledPets(Account& account) {
  network::TPlayerPublic& known = *account.Player().mutable_public_();
  std::vector<TItem*> called;
  for (auto* slots : {known.mutable_support_pets(), known.mutable_combat_pets()}) {
    for (TItem& pet : *slots) {
      if (pet.id() > 0) called.push_back(&pet);
    }
  }
  return called;
}

bool IsDead(const TItem& pet) { return pet.option().pet_option().respawn_at() > Utility::GetSystemTime(); }
