/*
 * Reads the quick slots from the player's data and changes them by using the potion with an action
 * and a slot. Change runs one such step: the request, then a login to the field, then the caller's
 * callback if that worked. Equip chains two steps when the potion has to leave another slot. The
 * slots are not stored here.
 */
#include "features/inventory/potions/QuickSlots.h"

#include <fmt/format.h>

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"

constexpr int putIn = 1, takeOut = 2;

// The world server first, then the field, even if the screen has closed meanwhile. A drop, which tells of no refusal,
// means whatever the player has of that kind.
static void Change(Component* asker, const network::TItem& potion, int action, int slot,
                   const QuickSlots::Equipping& how) {
  // Copies the callback alone, since how is a reference that may be gone when the reply arrives.
  auto changed = [done = how.done] {
    auto loggedIn = [done](bool hasWorked) {
      if (hasWorked) done();
    };
    Connections::Get().LoginEdgeServer({nullptr, loggedIn}, {.showLoading = true});
  };
  const ItemUse use{.param1 = action, .param2 = slot};
  const AskOptions options{.withLoading = false,
                           .notice = how.verbose ? GameManager::Notice::Alert : GameManager::Notice::None,
                           .outlives = true};
  if (how.verbose)
    UseCashItem(asker, potion.id(), use, changed, options);
  else
    UseCashItemByDataID(asker, potion.data_id(), use, changed, options);
}

int QuickSlots::DataIDIn(int slot) {
  auto& entries = MyPlayer::Get()->Private().equip_items();
  // The list may be shorter than count; a slot beyond its end is empty.
  return slot >= 0 && slot < entries.size() ? entries[slot].data_id() : 0;
}

ItemPtr QuickSlots::ItemIn(int slot) {
  return DataIDIn(slot) ? MyPlayer::Get()->GetItemByDataID(DataIDIn(slot)) : nullptr;
}

// Goes by the stack, not the kind: another stack of a potion that is in a slot does not count.
bool QuickSlots::Holds(const network::TItem& item) {
  return std::ranges::any_of(std::views::iota(0, count),
                             [&](int slot) { return ItemIn(slot) && ItemIn(slot)->id() == item.id(); });
}

bool QuickSlots::Takes(const network::TItem& item) { return GetData(item) && GetData(item)->type == ItemType::POTION; }

void QuickSlots::Equip(Component* asker, const network::TItem& potion, int slot, Equipping how) {
  // Nothing is sent when the kind is already there, but the caller still hears that it is done.
  if (DataIDIn(slot) == potion.data_id()) return how.done();
  // Captures by value, the potion included, because this may run long after the call has returned.
  auto equip = [=] {  // what was taken out goes in, even if the screen has closed
    Change(asker && asker->Alive() ? asker : nullptr, potion, putIn, slot, how);
  };
  for (int other = 0; other < count; other++) {
    // Moving a potion from slot 0 to slot 1 sends takeOut for 0, and only its success sends putIn
    // for 1.
    if (DataIDIn(other) == potion.data_id())
      return Change(asker, potion, takeOut, other, {how.verbose, {asker, equip}});
  }
  equip();
}

void QuickSlots::UnEquip(Component* asker, const network::TItem& potion, int slot) {
  Change(asker, potion, takeOut, slot, {});
}

void ChoosePotion(int slot) { GameManager::Get().ShowPopup(fmt::format("Popup_PotionEquip:{}", slot)); }
