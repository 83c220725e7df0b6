// A pet is put into a slot together with a map, sent off, and called home. Nothing happens in between: what it has
// done is worked out from the minutes when it comes back.
#include "core/ItemIDs.h"
#include "data/ResourceMap.h"
#include "net/messages/items/using.pb.h"
#include "net/records/Parameters.h"
#include "rules/Dice.h"
#include "rules/Dispatches.h"
#include "rules/ItemParams.h"
#include "rules/PetNumbers.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"
#include "server/world/pets/PetSlots.h"

using network::StartStopPetConquers;
using network::TItem;

namespace {

// One record for each filled slot. A created_at of 0 means that the pet is placed but still at
// home; otherwise it is the time at which it set off.
Gifts& DispatchesOf(Account& account) { return *account.Player().mutable_private_()->mutable_conquer_pets(); }

void GiveSlots(Account& account) {
  const ResourceItem* slots = ResourceItem::Get(ItemIDs::PET_CONQUER_SLOT);
  // Gives the difference alone, so signing in again adds nothing. Without the row nothing is
  // lacking.
  const int64_t lacking = slots ? int64_t(SlotsAtFirst(*slots)) - CountOf(account, slots->id) : 0;
  if (lacking > 0) Give(account, slots->id, lacking);
}

// Frees a slot for another pet. An empty slot is no error, but a pet that is away has to be called
// home first.
void EmptySlot(Account& account, int slot) {
  auto found = std::ranges::find(DispatchesOf(account), slot, DispatchSlot);
  if (found == DispatchesOf(account).end()) return;
  if (found->created_at() != 0) throw Refusal{StatusCode::CANNOT_SELECT_CONQUERING_PET};  // it is away
  DispatchesOf(account).erase(found);
}

void Join(Using& use) {
  const TItem& pet = use.Owned();
  const int slot = use.request.param2();
  const ResourceMap* map = ResourceMap::Get(use.request.param3());
  if (!map) throw Refusal{StatusCode::BAD_REQUEST};
  if (SlotOf(use.me, pet)) throw Refusal{StatusCode::CANNOT_SELECT_SPAWNED_PET};
  Demand(MayPlace(use.me, pet, *map, slot));
  // Comes after the checks, so that a refused request leaves the former pet in its slot. It may
  // itself still refuse, and therefore stands before the new record is added.
  EmptySlot(use.me, slot);
  TItem& record = *DispatchesOf(use.me).Add();
  // The new record has no created_at, so the pet waits until StartOrStop sends it off. The level
  // is that of this moment; ComeHome reckons with the pet itself.
  record.set_id(pet.id());
  record.set_data_id(pet.data_id());
  record.set_level(pet.level());
  DispatchMap.Set(record, map->id);
  DispatchSlot.Set(record, slot);
}

void Leave(Using& use) {
  // Does nothing for a pet without a slot, and refuses through EmptySlot while the pet is away.
  if (const TItem* record = DispatchOf(use.me, use.Owned())) EmptySlot(use.me, DispatchSlot(*record));
}

// Settles one journey: closeness, progress of the map's goal, rubies and the map's items. It reads
// created_at, so the caller may clear that only afterwards. If the map no longer exists, remaining
// is 0, and both the goal and the map's items are left out.
Gifts ComeHome(Account& account, const TItem& record, TItem& pet) {
  const ResourceMap* map = ResourceMap::Get(DispatchMap(record));
  const int remaining = map ? RemainingConquest(account, *map) : 0;
  const DispatchWork work = WorkOf(pet, map, record.created_at(), ServerSeconds(), remaining);
  pet.mutable_option()->mutable_pet_option()->set_closeness(work.closeness);
  if (remaining > 0) {
    // The cast below drops the fraction: 7 to conquer at 0.5 per minute make 3.5, which advances
    // the goal by 3.
    const float conquered = float(work.toConquer) * map->conquerPetAchievementParam1PerMinute;
    AdvanceGoal(account, *ResourceAchievement::Get(map->conquerAchievementID), int64_t(conquered));
  }
  Gifts given = Give(account, ItemIDs::RUBY, Dice::Whole(RubiesOf(RowOf(pet.data_id()), work)));
  if (map) given.MergeFrom(Give(account, map->conquerAddItems, work.surplus));
  return given;
}

StartStopPetConquers::Result StartOrStop(WorldPlayer& player, const StartStopPetConquers& request) {
  Account& me = player.Me();
  auto record = std::ranges::find(DispatchesOf(me), request.idx(), DispatchSlot);
  // Just one of start and stop must be set, and the slot must have a record.
  if (record == DispatchesOf(me).end() || request.start() == request.stop()) throw Refusal{StatusCode::BAD_REQUEST};
  // Stopping needs a pet that is away, starting one that is at home. So a repeated stop can't
  // bring the rewards twice.
  if (request.stop() != (record->created_at() != 0)) throw Refusal{StatusCode::CANNOT_DO_NOW};
  TItem& pet = OwnedItem(me, record->id());
  StartStopPetConquers::Result result;
  if (request.stop()) {
    *result.mutable_add_items() = ComeHome(me, *record, pet);
    // The record itself stays with its map and slot, so the same pet can be sent off again without
    // joining anew.
    record->clear_created_at();
    return result;
  }
  Demand(MaySetOff(pet));
  const ResourceMap* map = ResourceMap::Get(DispatchMap(*record));
  if (map && ResourceAchievement::Get(map->conquerAchievementID)) AchievementOf(me, map->conquerAchievementID);
  // From here on the pet counts as away, and its minutes run.
  record->set_created_at(ServerSeconds());
  return result;
}

const OnSignIn onSignIn{GiveSlots};
const RulesByKind rules{{ItemType::PET, Join, {PetUse::JOIN_DISPATCH}},
                        {ItemType::PET, Leave, {PetUse::LEAVE_DISPATCH}}};
const Handlers handlers{StartOrStop};

}  // namespace
