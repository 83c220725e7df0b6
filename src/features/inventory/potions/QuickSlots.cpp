#include "features/inventory/potions/QuickSlots.h"

#include <fmt/format.h>

#include "net/messages/players.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"

namespace {

constexpr int putIn = 1, takeOut = 2;

// The world server first, then the field.
void Change(int64_t potionID, int action, int slot, bool verbose, OwnedCall<> then) {
  ItemUse use{.param1 = action, .param2 = slot, .skipRefreshEdge = true, .verbose = verbose};
  MyPlayer::Get()->UseCashItem(nullptr, potionID, use, [then](const ItemList&) {
    auto loggedIn = [then](bool hasWorked) {
      if (hasWorked) then();
    };
    if (auto& scene = GameManager::Get().scene) scene->LoginEdgeServer({{nullptr, loggedIn}, true});
  });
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

void QuickSlots::Equip(const network::TItem& potion, int slot, Equipping how) {
  if (DataIDIn(slot) == potion.data_id()) return how.done();
  if (MyPlayer::Get()->SkipRefreshEdge()) return;
  auto equip = [id = potion.id(), slot, how] { Change(id, putIn, slot, how.verbose, how.done); };
  for (int other = 0; other < count; other++) {
    if (DataIDIn(other) == potion.data_id()) return Change(potion.id(), takeOut, other, how.verbose, {nullptr, equip});
  }
  equip();
}

void QuickSlots::UnEquip(const network::TItem& potion, int slot) {
  if (!MyPlayer::Get()->SkipRefreshEdge()) Change(potion.id(), takeOut, slot, true, {});
}

void ChoosePotion(int slot) { GameManager::Get().ShowPopup(fmt::format("Popup_PotionEquip:{}", slot)); }
