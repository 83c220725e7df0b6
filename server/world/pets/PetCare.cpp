// Pets that are called out get hungry, and fond of their owner, while that is here. Food helps with both.
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "rules/PetNumbers.h"
#include "server/Subjects.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"
#include "server/world/pets/PetGrowth.h"
#include "server/world/pets/PetSlots.h"
#include "server/world/pets/pets.pb.h"

using network::TItem;

namespace {

// Adds both amounts, which may be negative, and holds each sum between 0 and the row's maximum:
// fullness 3 with -5 ends at 0. The sums are 64 bits wide so that large amounts are clamped before
// they are cut to int. A negative maximum counts as 0, because std::clamp needs its bounds in
// order.
void Change(TItem& pet, int64_t fullness, int64_t closeness) {
  const ResourceItem& row = RowOf(pet.data_id());
  network::TItemPetOption& state = *pet.mutable_option()->mutable_pet_option();
  state.set_fullness(int(std::clamp<int64_t>(state.fullness() + fullness, 0, std::max(row.maxFullness, 0))));
  state.set_closeness(int(std::clamp<int64_t>(state.closeness() + closeness, 0, std::max(row.maxCloseness, 0))));
}

int HungerPeriod() { return GameData::Get().GetInt("PetHungerSeconds", 0); }

// A period that has begun goes on at the next visit.
void StopCounting(Account& account) {
  network::TPetCare& care = account.Kept<network::TPetCare>();
  // With a period of 60, signing out 25 seconds after counted_at keeps 25. GoOnCounting then sets
  // counted_at 25 seconds before the sign-in, so the time away costs the pet nothing.
  care.set_seconds_begun(std::clamp(int(ServerSeconds() - care.counted_at()), 0, std::max(HungerPeriod(), 0)));
}
void GoOnCounting(Account& account) {
  network::TPetCare& care = account.Kept<network::TPetCare>();
  care.set_counted_at(ServerSeconds() - uint32_t(care.seconds_begun()));
}

// In each period a pet loses one of its fullness and, as long as it has some, gains one of closeness.
void PassTime(Account& account) {
  const int period = HungerPeriod();
  network::TPetCare& care = account.Kept<network::TPetCare>();
  const int64_t periods = Ratio(int64_t(ServerSeconds()) - care.counted_at(), period);
  if (periods < 1) return;
  // Moves on by whole periods, not to the present, so the rest counts towards the next one: 130
  // seconds at a period of 60 are 2 periods, and 10 seconds stay.
  care.set_counted_at(uint32_t(care.counted_at() + periods * period));
  for (const TItem* called : CalledPets(account)) {
    // The slots hold copies, so the account's own item is looked up and changed.
    TItem* pet = account.FindItem(called->id());
    // The fullness is read before Change lowers it. A pet with 2 left after 5 periods drops to 0
    // and gains 2 of closeness.
    if (pet && GetData(*pet)) Change(*pet, -periods, std::min<int64_t>(periods, pet->option().pet_option().fullness()));
  }
}

void Feed(Using& use) {
  const ResourceItem& food = use.row;
  TItem* pet = use.me.FindItem(use.request.target_item_id());
  if (!pet || RowOf(pet->data_id()).type != ItemType::PET || food.type != ItemType::POTION)
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_PetItem"};
  if (DispatchOf(use.me, *pet)) throw Refusal{StatusCode::CANNOT_SELECT_CONQUERING_PET};
  if (!Eats(RowOf(pet->data_id()), food))
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Tab_Pet_Info_FeedFailed_Not_AddEXPSourceItemID"};
  if (!DoesGood(food, *pet)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Tab_Pet_Info_FeedFailed_Fullness"};
  // The food is taken after the last refusal, so a meal that is turned down costs nothing.
  Remove(use.me, use.Owned());
  Change(*pet, int64_t(food.addPetFullness), int64_t(food.addPetCloseness));
  AddPetExperience(use.me, *pet, int64_t(food.addPetEXP));
}

const OnSignIn onSignIn{GoOnCounting};
const OnSignOut onSignOut{StopCounting};
const OnEverySecond onEverySecond{PassTime};
const RulesByKind rules{{Tag::PET_ITEM, Feed}};

}  // namespace
