// Levels, promotion, skills that are learnt, and release.
#include "server/world/pets/PetGrowth.h"

#include "rules/PetNumbers.h"
#include "server/model/Options.h"
#include "server/world/items/Requests.h"
#include "server/world/pets/PetSlots.h"

using network::TItem;

// GrownBy works out the final level and the experience left over; the levels are then gained one
// by one through GainLevel. At the highest level the experience is set to 0.
void AddPetExperience(Account& account, TItem& pet, int64_t exp) {
  const PetProgress grown = GrownBy(pet, exp);
  while (pet.level() < grown.level) GainLevel(account, pet);
  pet.set_exp(grown.level < RowOf(pet.data_id()).maxLevel ? Saturate<int>(grown.exp) : 0);
}

namespace {

// What is offered beyond the highest level stays the player's.
void Grow(Raising& raise) {
  TItem& pet = raise.item;
  if (pet.level() >= raise.row.maxLevel) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_HighestLevel"};
  // The sum of all that is taken so far. The pet stays unchanged until the end, so each call of
  // GrownBy starts from the same state and needs the whole sum.
  int64_t exp = 0;
  auto take = [&](int64_t count, int64_t each) {
    const PetProgress grown = GrownBy(pet, exp + count * each);
    // Gives back the units that lie wholly beyond the highest level. With 5 offered at 100 each
    // and 230 left over, 2 are returned and 3 taken; the 30 still left over are lost.
    if (grown.level >= raise.row.maxLevel) count -= std::min(count, Ratio(grown.exp, each));
    exp += count * each;
    return count;
  };
  for (int64_t id : raise.request.selected_item_ids()) {
    TItem& spare = OwnedItem(raise.me, id);
    if (!MayGrowOn(pet, spare)) throw Refusal{StatusCode::BAD_REQUEST};
    Demand(MayPartWith(raise.me, spare.id()));
    // A spare pet that is no longer needed for the highest level is kept.
    if (take(1, ExpOfMaterial(spare)) > 0) Remove(raise.me, spare);
  }
  for (const TItem& stack : raise.request.selected_material_items()) {
    if (stack.count() < 1 || std::ranges::count(GrowthItemsOf(raise.row), stack.data_id()) == 0)
      throw Refusal{StatusCode::BAD_REQUEST};
    const int64_t taken = take(stack.count(), ExpOfMaterial(RecordOf(raise.me, stack.data_id())));
    // Pays for the part that was used, which may be less than the stack that was offered.
    if (taken > 0) Pay(raise.me, stack.data_id(), taken);
  }
  // An empty offer, or one worth no experience, is refused.
  if (exp < 1) throw Refusal{StatusCode::NOT_ENOUGH_ITEM};
  AddPetExperience(raise.me, pet, exp);
}

// A recipe is a promotion if its main material is a pet whose own recipeID points back to it. A
// recipe that merely uses a pet as material doesn't count.
bool IsPromotion(const ResourceItem& row) {
  const MaterialItem* main = row.type == ItemType::RECIPE ? row.MainMaterialItem() : nullptr;
  const ResourceItem* pet = main ? ResourceItem::Get(main->id) : nullptr;
  return pet && pet->type == ItemType::PET && pet->recipeID == row.id;
}

// The first of the chosen pets. Its next form is another record, which keeps its state, its options and its slot.
void Promote(Crafting& craft) {
  const auto& chosen = craft.request.selected_item_ids();
  if (chosen.empty() || craft.request.cnt() != 1) throw Refusal{StatusCode::BAD_REQUEST};
  // A copy, because its options are still read after PayForCraft, when the pet has been paid with.
  const TItem before = OwnedItem(craft.me, chosen[0]);
  const ResourceItem& row = RowOf(before.data_id());
  // The pet must be of the form that this recipe promotes, and at its highest level.
  if (row.recipeID != craft.row.id || before.level() < row.maxLevel) throw Refusal{StatusCode::BAD_REQUEST};
  // Must be read before PutBack empties the slot; afterwards it would be 0, and the new form would
  // not be called out again.
  const int slot = SlotOf(craft.me, before);
  PutBack(craft.me, before);
  for (int64_t id : chosen) Demand(MayPartWith(craft.me, id));
  PayForCraft(craft);

  // Drawn first and given later, so that the old options can be put on the first form before it
  // reaches the account.
  Gifts forms = Draw(craft.me, craft.row.addItems.Values());
  if (forms.empty()) throw Refusal{StatusCode::INVALID_ITEM_DATA};
  *forms[0].mutable_option() = before.option();
  const Gifts given = Give(craft.me, forms);
  MoveReroll(craft.me, before, given[0]);
  if (slot != 0) CallOut(craft.me, OwnedItem(craft.me, given[0].id()), slot);
  craft.Show(given);
}

void Learn(Crafting& craft) {
  TItem& pet = OwnedItem(craft.me, craft.request.target_item_id());
  const int skillID = craft.row.defaultSkillID;
  const bool knowsIt = std::ranges::count(pet.option().pet_skill_data_ids(), skillID) > 0;
  // The skill must suit this pet and be new to it, and is learnt once. All this is checked before
  // the payment.
  if (!IsMeantFor(craft.row, pet.data_id()) || knowsIt || craft.request.cnt() != 1)
    throw Refusal{StatusCode::BAD_REQUEST};
  PayForCraft(craft);
  pet.mutable_option()->add_pet_skill_data_ids(skillID);
}

void Release(Decomposing& release) {
  if (release.row.ContainsTag(Tag::NFT)) throw Refusal{StatusCode::FORBIDDEN, "Tab_Pet_Manage_ReleaseSelectFailed_NFT"};
  // Both refusals come before the pet is removed.
  Demand(MayPartWith(release.me, release.item.id()));
  Remove(release.me, release.item);
  release.Show(Give(release.me, ReleaseLinesOf(release.item)));
}

// Promotion is picked by a function, since the type RECIPE alone would not tell it from other
// crafting.
const RulesByKind rules{
    {ItemType::PET, Grow}, {IsPromotion, Promote}, {Tag::ADD_PET_SKILL, Learn}, {ItemType::PET, Release}};

}  // namespace
