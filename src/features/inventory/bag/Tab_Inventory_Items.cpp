/*
 * Connects the item grid and the quick slots to the screens and rules behind them. A tap on a grid
 * item opens a screen chosen by the kind of item, while a tap on a quick slot opens the potion
 * choice for that slot. Dropping a grid item on a quick slot equips it there if QuickSlots accepts
 * it. Refresh redraws the slots first and then the grid.
 */
#include "features/inventory/bag/Tab_Inventory_Items.h"

#include <fmt/format.h>

#include "core/Constants.h"
#include "data/ResourceItem.h"
#include "features/inventory/InventoryRules.h"
#include "features/inventory/potions/QuickSlots.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"

REGISTER(Tab_Inventory_Items)

static const char* ScreenOf(const ResourceItem& item) {
  // The first match wins, so a weighted box opens its own popup whatever tags it carries.
  if (IsWeightedBox(item)) return "Popup_GachaItem";
  if (IsChoiceBox(item)) return "Popup_SelectItem";
  return item.ContainsTag(Tag::UTILITY_RESET_WEAPONS) ? "Popup_ResetAwaken" : "Popup_Item";
}

void Tab_Inventory_Items::Created() {
  grid->filled.Set(this, [](Cell_Item& cell) { cell.ShowEquipped(cell.titem && QuickSlots::Holds(*cell.titem)); });
  grid->tapped.Set(this, [](const ItemPtr& item) {
    if (const ResourceItem* kind = GetData(*item)) OpenScreen(fmt::format("{}:{}", ScreenOf(*kind), item->id()));
  });
  for (int slot = 0; slot < std::ssize(equippedItems); slot++) {
    Cell_Item& cell = *At(equippedItems, slot);
    cell.bt->SetOnClick(this, [slot] { ChoosePotion(slot); });
    cell.node->Get<DragDropObject>()->onDrop.Set(this, [this, slot](int from) {
      const ItemPtr dropped = MyPlayer::Get()->GetItemByInventory(InventoryType::ITEM, from);
      // The drag delivers an inventory position, not an item id, so the lookup may find nothing.
      if (dropped && QuickSlots::Takes(*dropped)) QuickSlots::Equip(this, *dropped, slot, {.verbose = false});
    });
  }
}

void Tab_Inventory_Items::Refresh() {
  RefreshEquippedItems();
  grid->Refresh();
}

void Tab_Inventory_Items::RefreshEquippedItems() {
  for (int slot = 0; slot < std::ssize(equippedItems); slot++)
    At(equippedItems, slot)->Refresh(QuickSlots::ItemIn(slot));
}

void Tab_Inventory_Items::OnAutoPotionSettings(int slot) {
  // A slot whose data id has no item has nothing to configure, so the player is sent to choose a
  // potion first.
  if (!ResourceItem::Get(QuickSlots::DataIDIn(slot))) return ChoosePotion(slot);
  OpenScreen(fmt::format("Popup_AutoPotionSettings:{}", slot));
}
