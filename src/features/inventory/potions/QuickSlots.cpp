#include "features/inventory/potions/QuickSlots.h"

#include <fmt/format.h>

#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"

namespace {

constexpr int putIn = 1, takeOut = 2;

// The world server first, then the field, even if the screen has closed meanwhile.
void Change(Component* asker, int64_t potionID, int action, int slot, bool verbose, OwnedCall<> then) {
  network::UseCashItem request;
  request.set_item_id(potionID);
  request.set_param1(action);
  request.set_param2(slot);
  auto changed = [then](auto&) {
    auto loggedIn = [then](bool hasWorked) {
      if (hasWorked) then();
    };
    Connections::Get().LoginEdgeServer({nullptr, loggedIn}, true);
  };
  Ask(asker, request, changed,
      {.tellsLoss = true,
       .withLoading = false,
       .notice = verbose ? GameManager::Notice::Alert : GameManager::Notice::None,
       .outlives = true});
}

}  // namespace

int QuickSlots::DataIDIn(int slot) {
  auto& entries = MyPlayer::Get()->Private().equip_items();
  return slot >= 0 && slot < entries.size() ? entries[slot].data_id() : 0;
}

ItemPtr QuickSlots::ItemIn(int slot) {
  return DataIDIn(slot) ? MyPlayer::Get()->GetItemByDataID(DataIDIn(slot)) : nullptr;
}

bool QuickSlots::Holds(const network::TItem& item) {
  return std::ranges::any_of(std::views::iota(0, count),
                             [&](int slot) { return ItemIn(slot) && ItemIn(slot)->id() == item.id(); });
}

bool QuickSlots::Takes(const network::TItem& item) { return GetData(item) && GetData(item)->type == ItemType::POTION; }

void QuickSlots::Equip(Component* asker, const network::TItem& potion, int slot, Equipping how) {
  if (DataIDIn(slot) == potion.data_id()) return how.done();
  auto equip = [=, id = potion.id()] {  // what was taken out goes in, even if the screen has closed
    Change(asker && asker->Alive() ? asker : nullptr, id, putIn, slot, how.verbose, how.done);
  };
  for (int other = 0; other < count; other++) {
    if (DataIDIn(other) == potion.data_id())
      return Change(asker, potion.id(), takeOut, other, how.verbose, {asker, equip});
  }
  equip();
}

void QuickSlots::UnEquip(Component* asker, const network::TItem& potion, int slot) {
  Change(asker, potion.id(), takeOut, slot, true, {});
}

void ChoosePotion(int slot) { GameManager::Get().ShowPopup(fmt::format("Popup_PotionEquip:{}", slot)); }
