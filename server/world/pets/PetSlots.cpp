/*
 * Keeps the called pets in two lists of the player's public record, one for support and one for
 * combat, and answers the requests that change them. CallOut writes a copy of the pet into its
 * slot and PutBack clears it; the position in the list is the slot, so entries are emptied and not
 * erased. Spawn and Withdraw check a request and leave the change to these two. New pets get their
 * first state here, and the support list is turned into stats for the owner.
 */
#include "server/world/pets/PetSlots.h"

#include "core/Clock.h"
#include "data/ResourceItem.h"
#include "net/messages/players.pb.h"
#include "rules/Dice.h"
#include "rules/PetGenes.h"
#include "rules/PetNumbers.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Subjects.h"
#include "server/model/Options.h"
#include "server/model/Slots.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

// It is not hungry, and half a friend. One that genes put together has a form of each part and a colour for each but
// the last.
void BeBorn(NewItem& pet) {
  constexpr int formsOfParts[] = {3, 3, 3, 2, 3, 3, 2}, colors = 6;
  network::TItemPetOption& state = *pet.item.mutable_option()->mutable_pet_option();
  state.set_fullness(pet.row.maxFullness);
  // Whole numbers: a maximum of 25 gives 12.
  state.set_closeness(pet.row.maxCloseness / 2);
  if (!pet.row.ContainsTag(Tag::NFT)) return;
  std::vector<int> genes;
  for (int forms : formsOfParts) genes.push_back(Dice::Between(1, forms));
  // Starts at 1 to run once less than there are parts. The list then has 13 genes, the seven forms
  // first and the six colours after them; forms count from 1, colours from 0.
  for (size_t i = 1; i < std::size(formsOfParts); i++) genes.push_back(Dice::Between(0, colors - 1));
  state.set_genes(PetGenes::Make(TomoType::Rozoz, genes).Record());
}

void GiveFirstPet(Account& account) {
  constexpr int swallow = 61001, firstToSupport = -1;
  // Without this row a new account starts with no pet.
  if (!ResourceItem::Get(swallow)) return;
  Give(account, swallow);
  CallOut(account, RecordOf(account, swallow), firstToSupport);
}

void Spawn(Using& use) {
  const TItem& pet = use.Owned();
  const int slot = use.request.param2();
  // Pets with the tag COMBAT need a positive slot, the others must not have one. A 0 passes here
  // for the others, but CallOut refuses it, as it does numbers out of range.
  if ((slot > 0) != use.row.ContainsTag(Tag::COMBAT)) throw Refusal{StatusCode::BAD_REQUEST};
  // This also holds for a pet that has a dispatch slot but has not set off yet.
  if (DispatchOf(use.me, pet)) throw Refusal{StatusCode::CANNOT_SELECT_CONQUERING_PET};
  if (IsHungry(pet)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Tab_Pet_Info_SpawnFailed_Hungry"};
  CallOut(use.me, pet, slot);
}

void Withdraw(Using& use) { PutBack(use.me, use.Owned()); }

// A weapon is in one hand only: the player's or that of one pet.
void GiveWeapon(Using& use) {
  // The weapon is named by its data id. A 0 takes the present one away and needs none of the
  // checks.
  TItem& pet = use.Owned();
  const int dataID = use.request.param2();
  if (dataID != 0) {
    const TItem* weapon = use.me.FindItemByDataID(dataID);
    // A weapon still below level 1 counts as not owned.
    if (!weapon || weapon->level() < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
    const ResourceItem& kind = RowOf(dataID);
    if (kind.type != ItemType::WEAPON || !use.row.ContainsTag(Tag::COMBAT) || kind.grade > use.row.maxEquipGrade)
      throw Refusal{StatusCode::BAD_REQUEST};
    auto holdsIt = [&](const TItem& other) {
      // The pet itself is left out, so giving it the weapon it already holds is no conflict.
      return other.id() != pet.id() && other.count() > 0 && other.option().pet_option().equip_item_data_id() == dataID;
    };
    if (IsInUse(use.me, *weapon) || std::ranges::any_of(use.me.Player().private_bag().items(), holdsIt))
      throw Refusal{StatusCode::FAILED_EQUIPPED};
  }
  pet.mutable_option()->mutable_pet_option()->set_equip_item_data_id(dataID);
}

void ChooseSkill(Using& use) {
  network::TItemOption& option = *use.Owned().mutable_option();
  const int skillID = use.request.param2();
  // A 0 takes the skill off; any other must be among those the pet has learnt.
  if (skillID != 0 && std::ranges::count(option.pet_skill_data_ids(), skillID) == 0)
    throw Refusal{StatusCode::BAD_REQUEST};
  option.set_pet_equipped_skill_data_id(skillID);
}

// What those who support give their owner, unless they are hungry or dead
void AddSupport(Account& account, std::vector<float>& stats) {
  for (const TItem& pet : account.Player().public_().support_pets()) {
    // Empty slots have the id 0 and are passed over.
    const ResourceItem* row = pet.id() > 0 ? GetData(pet) : nullptr;
    if (!row || IsHungry(pet) || IsDead(pet)) continue;
    // A pet below level 1 counts as level 1.
    row->equipAddStats.Apply(stats, std::max(pet.level(), 1), 1);
    for (auto& option : pet.option().weapon_options()) {
      // An option without a group in the source adds nothing.
      if (auto* group = OptionSourceOf(*row).weaponOptionGroups.Find(option.id()))
        group->addStats.Apply(stats, option.level(), 1);
    }
  }
}

const OnNewAccount onNewAccount{GiveFirstPet};
const StatSource statSource{AddSupport};
const RulesByKind rules{{ItemType::PET, BeBorn},
                        {ItemType::PET, Spawn, {PetUse::SPAWN}},
                        {ItemType::PET, Withdraw, {PetUse::WITHDRAW}},
                        {ItemType::PET, GiveWeapon, {PetUse::WEAPON}},
                        {ItemType::PET, ChooseSkill, {PetUse::SKILL}}};

}  // namespace

void CallOut(Account& account, const TItem& pet, int slot) {
  constexpr int ofEachKind = 2;
  // Allows -2, -1, 1 and 2.
  if (slot == 0 || slot < -ofEachKind || slot > ofEachKind) throw Refusal{StatusCode::BAD_REQUEST};
  // Frees the pet's former slot first, or it would stand in two after a move. It also refuses a
  // dead pet before anything is changed.
  PutBack(account, pet);
  network::TPlayerPublic& known = *account.Player().mutable_public_();
  auto& slots = slot < 0 ? *known.mutable_support_pets() : *known.mutable_combat_pets();
  while (known.support_pets_size() < ofEachKind) known.add_support_pets();
  while (known.combat_pets_size() < ofEachKind) known.add_combat_pets();
  // The lists were filled up with empty entries, so the index exists: slot -2 is entry 1 of the
  // support pets. A pet that was there is replaced.
  slots[std::abs(slot) - 1] = pet;
}

void PutBack(Account& account, const TItem& pet) {
  if (IsDead(pet)) throw Refusal{StatusCode::CANNOT_DO_NOW};
  for (TItem* called : CalledPets(account)) {
    // Clearing sets the id to 0, which marks the slot as free, and keeps the other pets at their
    // positions. A pet that is not called out changes nothing.
    if (called->id() == pet.id()) called->Clear();
  }
}

// The pointers lead into the record, so a change through them alters the slot's copy and not the
// item in the bag. Don't hold them while the lists change.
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

// Turns list and position back into the number that CallOut takes: entry 1 of the support pets
// gives -2. The pet needs a real id, since 0 would match an empty slot.
int SlotOf(Account& account, const TItem& pet) {
  const network::TPlayerPublic& known = account.Player().public_();
  for (auto [slots, sign] : {std::pair(&known.support_pets(), -1), std::pair(&known.combat_pets(), 1)}) {
    auto found = std::ranges::find(*slots, pet.id(), &TItem::id);
    if (found != slots->end()) return sign * int(found - slots->begin() + 1);
  }
  return 0;
}

// Finds pets that are merely placed as well as those away; created_at tells them apart.
const TItem* DispatchOf(Account& account, const TItem& pet) {
  auto& away = account.Player().private_().conquer_pets();
  auto found = std::ranges::find(away, pet.id(), &TItem::id);
  return found == away.end() ? nullptr : &*found;
}

bool IsHungry(const TItem& pet) { return pet.option().pet_option().fullness() <= 0; }
// Ends by itself once the time is reached; nothing has to be reset.
bool IsDead(const TItem& pet) { return pet.option().pet_option().respawn_at() > Utility::GetSystemTime(); }
