/*
 * Checks the steps of sending a pet out. MayWorkOn compares pet and map, MayPlace adds the slot
 * and the player's other dispatches, and MaySetOff looks only at closeness, so placing a pet does
 * not yet mean that it may leave. RemainingConquest reads the map's achievement to tell how much
 * is still to be done.
 */
#include "rules/Dispatches.h"

#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Items.h"
#include "rules/Maps.h"
#include "rules/Owner.h"

bool DoesErrands(const ResourceItem& pet) { return pet.conquerPower > 0 && !pet.ContainsTag(Tag::COMBAT); }

Verdict MayWorkOn(const Owner& owner, const ResourceItem& pet, const ResourceMap& map) {
  if (!DoesErrands(pet)) return {StatusCode::BAD_REQUEST};
  if (map.requiredConquerPower <= 0) return {StatusCode::BAD_REQUEST, "Popup_QuickMove_NoDispatch"};
  const ResourceMap* top = GetCompletedTopConquer(owner);
  // The top conquest itself is excluded: with a top of order 12, order 11 is open and 12 is not.
  // Without any conquest no map is.
  if (!top || map.conquerOrder >= top->conquerOrder)
    return {StatusCode::CANNOT_DO_NOW, "Popup_QuickMove_HigherConquerRequired_Lock"};
  return pet.grade < map.conquerPetMinGrade
             ? Verdict{StatusCode::CANNOT_DO_NOW, "Popup_QuickMove_ConquerPetMinGrade_Lock"}
             : Verdict();
}

Verdict MayPlace(const Owner& owner, const network::TItem& pet, const ResourceMap& map, int slot) {
  const ResourceItem* row = GetData(pet);
  // Slots count from 0, so an owner of 3 may use 0 to 2.
  if (!row || slot < 0 || slot >= AmountOf(owner, ItemIDs::PET_CONQUER_SLOT)) return {StatusCode::BAD_REQUEST};
  if (Verdict works = MayWorkOn(owner, *row, map); !works) return works;
  for (const network::TItem& other : owner.PlayerRecord().private_().conquer_pets()) {
    const bool isHere = DispatchSlot(other) == slot, isAway = other.created_at() != 0;
    // In the chosen slot only a pet that is away is in the way, as one that waits gets replaced.
    // In other slots the same pet blocks, even if it still waits there.
    if (isHere ? isAway : other.id() == pet.id()) return {StatusCode::CANNOT_SELECT_CONQUERING_PET};
    // The chosen slot is left out, so its waiting pet may be replaced by another for the same map.
    if (!isHere && DispatchMap(other) == map.id) return {StatusCode::ALREADY_PET_CONQUERING_MAP};
  }
  return {};
}

Verdict MaySetOff(const network::TItem& pet) {
  const ResourceItem* row = GetData(pet);
  // A pet without a row has no minimum.
  const int least = row ? row->conquerMinCloseness : 0;
  if (pet.option().pet_option().closeness() >= least) return {};
  return {StatusCode::CANNOT_DO_NOW, "Tab_Pet_Dispatch_DispatchFailed_MinCloseness", {least}};
}

int RemainingConquest(const Owner& owner, const ResourceMap& map) {
  const ResourceAchievement* goal = ResourceAchievement::Get(map.conquerAchievementID);
  const network::TAchievement* own = goal ? owner.GoalRecord(goal->id) : nullptr;
  // Without a record, or once the goal is completed, nothing remains. A goal of 500 with 120 done
  // leaves 380.
  const bool isOpen = own && own->state() < ResourceAchievement::State::COMPLETED;
  return isOpen ? Saturate<int>(int64_t(goal->completeParam1) - GoalProgress(*own)) : 0;
}
