/*
 * Handles the copies of bag items that a player's slots hold. A slot stores a whole item, not a
 * reference, so a change in the bag shows there only after RefreshCopies. CopiesIn gathers the
 * filled slots for taking off, checking use and refreshing; orbs and tamas set into other pieces
 * are looked up in the bag instead.
 */
#include "server/model/Slots.h"

#include "core/Constants.h"
#include "data/ResourceItem.h"
#include "server/model/Items.h"

using network::TItem;

// The slots that are not empty. Potions are found by their data id, and dispatches have parameters of their own.
static std::vector<TItem*> CopiesIn(network::TPlayer& player) {
  network::TPlayerPublic& known = *player.mutable_public_();
  std::vector<TItem*> copies;
  for (Gifts* slots : {player.mutable_clothes()->mutable_equipments(), player.mutable_game()->mutable_equip_items(),
                       known.mutable_support_pets(), known.mutable_combat_pets()}) {
    for (TItem& copy : *slots) {
      // These point into the player's own lists, so use them before anything is added to or
      // removed from those lists.
      if (copy.id() > 0) copies.push_back(&copy);
    }
  }
  if (known.avatar().id() > 0) copies.push_back(known.mutable_avatar());
  return copies;
}

// Presets hold ids, not copies, so they need no refreshing.
static bool IsInPreset(const network::TPlayerRankHonorPreset& preset, int64_t id) {
  return preset.pet_item_id() == id || preset.combat_pet_item_id() == id ||
         std::ranges::count(preset.clothes_item_ids(), id) > 0;
}

bool IsEquipment(const ResourceItem& row) { return EquipSlot::GetSlot(int(row.type)) >= 0; }

void Wear(Account& account, const TItem& equipment) {
  int slot = EquipSlot::GetSlot(int(RowOf(equipment.data_id()).type));
  if (slot < 0) throw Refusal{StatusCode::BAD_REQUEST};
  // The list may be shorter than the slots there are; the loop below fills it with empty items so
  // that the index exists.
  network::TUnitClothes& clothes = *account.Player().mutable_clothes();
  while (clothes.equipments_size() < EquipSlot::COUNT) clothes.add_equipments();
  *clothes.mutable_equipments(slot) = equipment;
}

void TakeOff(Account& account, const TItem& item) {
  // Kept apart because the item passed in may itself be one of the copies, and clearing it would
  // lose the id before the other slots are compared.
  const int64_t id = item.id();
  for (TItem* copy : CopiesIn(account.Player())) {
    if (copy->id() == id) copy->Clear();
  }
}

bool IsSet(Account& account, const TItem& item) {
  return std::ranges::any_of(account.Player().private_bag().items(), [&](const TItem& other) {
    // Pieces with a count of 0 are still in the list but no longer hold what was set into them.
    return other.count() > 0 && (std::ranges::count(GetRegisteredOrbs(other), item.id()) > 0 ||
                                 std::ranges::count(GetRegisteredTamas(other), item.id()) > 0);
  });
}

bool IsInUse(Account& account, const TItem& item) {
  network::TPlayer& player = account.Player();
  const int64_t id = item.id();
  // Slots, conquest pets, presets and sockets are separate places, so a new place that keeps items
  // has to be added here too.
  return std::ranges::count(CopiesIn(player), id, &TItem::id) > 0 ||
         std::ranges::count(player.private_().conquer_pets(), id, &TItem::id) > 0 ||
         std::ranges::any_of(player.private_().rank_honor_presets(), [&](auto& one) { return IsInPreset(one, id); }) ||
         IsSet(account, item);
}

void RefreshCopies(Account& account) {
  auto refresh = [&](TItem& copy) {
    // A copy whose item is no longer found stays as it was.
    if (const TItem* item = account.FindItem(copy.id())) copy = *item;
  };
  // The tamas inside bag items come first: the slots below copy whole items and would otherwise
  // take over outdated tamas.
  for (TItem& item : *account.Player().mutable_private_bag()->mutable_items()) {
    for (int i = 0; i < item.option().tamas_size(); i++) {
      if (item.option().tamas(i).id() > 0) refresh(*item.mutable_option()->mutable_tamas(i));
    }
  }
  for (TItem* copy : CopiesIn(account.Player())) refresh(*copy);
}
