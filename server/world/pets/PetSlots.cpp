#include "server/world/pets/PetSlots.h"

#include "core/Clock.h"
#include "data/PetGenes.h"
#include "data/ResourceItem.h"
#include "net/messages/players.pb.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Subjects.h"
#include "server/model/Dice.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

constexpr int back = 0, out = 1;

// It is not hungry. One that genes put together has a form of each part and a colour for each but the last.
void BeBorn(Making& pet) {
  constexpr int parts = 7, forms = 3, colors = 6;
  network::TItemPetOption& state = *pet.item.mutable_option()->mutable_pet_option();
  state.set_fullness(pet.row.maxFullness);
  if (!pet.row.ContainsTag(Tag::NFT)) return;
  std::vector<int> genes;
  for (int i = 0; i < 2 * parts - 1; i++)
    genes.push_back(i < parts ? Dice::Between(1, forms) : Dice::Between(0, colors - 1));
  state.set_genes(PetGenes::Make(TomoType::Rozoz, genes).Record());
}

void GiveFirstPet(Account& account) {
  constexpr int swallow = 61001, firstToSupport = -1;
  if (!ResourceItem::Get(swallow)) return;
  Give(account, swallow);
  CallOut(account, RecordOf(account, swallow), firstToSupport);
}

void CallOutOrPutBack(Using& use) {
  use.request.param1() == out ? CallOut(use.me, use.Owned(), use.request.param2()) : PutBack(use.me, use.Owned());
}

const OnNewAccount onNewAccount{GiveFirstPet};
const RulesByKind rules{{ItemType::PET, BeBorn}, {ItemType::PET, CallOutOrPutBack, {back, out}}};

}  // namespace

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

void PutBack(Account& account, const TItem& pet) {
  if (IsDead(pet)) throw Refusal{StatusCode::CANNOT_DO_NOW};
  for (TItem* called : CalledPets(account)) {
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
