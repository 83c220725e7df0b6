// The five weapons in hand, and sets of them that are kept.
#include "data/ResourceItem.h"
#include "net/messages/items/growth.pb.h"
#include "rules/WeaponGrowth.h"
#include "server/Players.h"
#include "server/edge/Stats.h"
#include "server/world/items/Requests.h"
#include "server/world/progression/FirstSteps.h"
#include "server/world/weapons/weapons.pb.h"

using namespace network;

namespace {

constexpr int mostPresets = 6;

Gifts& SlotsOf(Account& account) { return *account.Player().mutable_game()->mutable_equip_items(); }

void RefuseIfWithPet(Account& account, int dataID) {
  for (const TItem& pet : account.Player().private_bag().items()) {
    if (pet.count() > 0 && pet.option().pet_option().equip_item_data_id() == dataID) {
      throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_WeaponWithPet"};
    }
  }
}

// One that is in another slot changes places with what was in this one.
void PutIntoSlot(Using& use) {
  Gifts& slots = SlotsOf(use.me);
  const int index = use.request.param1();
  if (index < 0 || index >= slots.size()) throw Refusal{StatusCode::BAD_REQUEST};
  RefuseIfWithPet(use.me, use.row.id);
  auto before = std::ranges::find(slots, use.Owned().id(), &TItem::id);
  const float power = PowerOf(use.me);
  if (before != slots.end()) *before = slots[index];
  slots[index] = use.Owned();
  if (PowerOf(use.me) > power) FinishQuest(use.me, betterWeaponQuest);
}

// Behind the saved ones stands an empty one, as long as there is room for it.
template <class Result>
Result ListPresets(Account& account) {
  Result result;
  auto& ids = *result.mutable_weapon_data_ids() = account.Kept<TWeaponPresets>().data_ids();
  if (!ids.empty() && ids.size() < mostPresets * weaponSlotCount) ids.Resize(ids.size() + weaponSlotCount, 0);
  return result;
}

GetSavedWeapons::Result GetPresets(WorldPlayer& player, const GetSavedWeapons&) {
  return ListPresets<GetSavedWeapons::Result>(player.Me());
}

SaveWeapons::Result Save(WorldPlayer& player, const SaveWeapons& request) {
  auto& ids = *player.Me().Kept<TWeaponPresets>().mutable_data_ids();
  const int index = request.idx();
  if (index < 0 || index >= mostPresets || index > ids.size() / weaponSlotCount) throw Refusal{StatusCode::BAD_REQUEST};
  ids.Resize(std::max(ids.size(), (index + 1) * weaponSlotCount), 0);
  for (int slot = 0; slot < weaponSlotCount; slot++) {
    ids[index * weaponSlotCount + slot] = SlotsOf(player.Me()).at(slot).data_id();
  }
  return ListPresets<SaveWeapons::Result>(player.Me());
}

// The slot of a weapon that the player no longer has stays empty.
LoadWeapons::Result Load(WorldPlayer& player, const LoadWeapons& request) {
  Account& me = player.Me();
  auto& ids = me.Kept<TWeaponPresets>().data_ids();
  if (request.idx() < 0 || request.idx() >= ids.size() / weaponSlotCount) {
    throw Refusal{StatusCode::BAD_REQUEST, "Refusal_EmptyWeaponSet"};
  }
  for (int slot = 0; slot < weaponSlotCount; slot++) {
    const TItem* weapon = me.FindItemByDataID(ids[request.idx() * weaponSlotCount + slot]);
    const bool isOwned = weapon && weapon->level() > 0;
    if (isOwned) RefuseIfWithPet(me, weapon->data_id());
    SlotsOf(me).at(slot) = isOwned ? *weapon : TItem();
  }
  return {};
}

const RulesByKind rules{{ItemType::WEAPON, PutIntoSlot}};
const Handlers handlers{GetPresets, Save, Load};

}  // namespace
