#pragma once
// The bag, for the other features. Its links are "Popup_Inventory:TAB" and "Popup_Inventory:2|CRAFT TAB|ROW".
#include "shell/items/ItemRules.h"

ENUM(InventoryTab, TAB_ITEMS, TAB_EQUIPMENTS, TAB_CRAFT)

namespace Inventory {

using enum InventoryTab;

bool IsOpen();

// --- What is to be taken apart is picked in the bag, while Popup_DecomposeEquipment lies over the figure. That screen
// is refreshed after each pick, and its closing ends the picking. Without an open bag these do nothing.
ItemList SelectedItems();  // in the order in which they were picked
void SelectOrDeselectEquipmentToDecompose(const ItemPtr& item);
void RefreshEquipments();  // redraws the list that shows

}  // namespace Inventory

// What a component inherits that is added to the node "Smelting" of Popup_Inventory (see content/additions/). It takes
// the place of the figure while the tamas are listed.
class ITamaPanel {
 public:
  // Null for none. While one is smelted, `blockHide` keeps the bag as it is.
  virtual void RefreshTamaSmelt(const ItemPtr& selectedTama) = 0;

 protected:
  ~ITamaPanel() = default;
};
