#pragma once
// The first tab of the bag: the quick slots, and all that is not equipment.
#include "features/inventory/bag/SlotGrid.h"

class Tab_Inventory_Items : public Component {
  FIELDS(Component, grid, equippedItems, goEquipItemToggle)
  ACTIONS(OnSortItems, OnToggleEquippedItem, OnAutoPotionSettings)
 public:
  Ref<SlotGrid> grid;
  Ref<Node> goEquipItemToggle;  // the buttons for automatic potions

  void Refresh();
  void Created() override;

 private:
  void RefreshEquippedItems();
  void OnSortItems() { grid->Sort(); }
  void OnToggleEquippedItem() { goEquipItemToggle->SetActive(!goEquipItemToggle->IsActiveSelf()); }
  void OnAutoPotionSettings(int slot);

  std::vector<Ref<Cell_Item>> equippedItems;
};
