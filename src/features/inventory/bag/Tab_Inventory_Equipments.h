/*
 * Declares the bag tab that switches between three lists, with the tab bar itself holding which
 * one is shown. Beside the lists it keeps their sort orders, one selected tama, and a decompose
 * mode whose picks are stored as ids. Leaving the tab ends that mode, and a change redraws the
 * whole enclosing popup, not just this component.
 */
#pragma once
// The second tab of the bag: equipment, orbs and tamas, and the picking of what is to be taken apart.
#include "features/inventory/Inventory.h"
#include "features/inventory/InventoryRules.h"
#include "features/inventory/bag/SlotGrid.h"
#include "ui/UIPopup.h"
#include "ui/lists/UITabBarEx.h"

ENUM(BagTab, TAB_EQUIPMENTS_EQUIPMENT, TAB_EQUIPMENTS_ORB, TAB_EQUIPMENTS_TAMA)

class Tab_Inventory_Equipments : public Component {
  FIELDS(Component, tabEquipments, grid, tableOrbs, tableTamas, goDecomposeOverlay)
  ACTIONS(OnSortEquipments, OnDecompose, OnUpgrade, OnMerge)
 public:
  using enum BagTab;

  Ref<UITabBarEx> tabEquipments;
  ITamaPanel* tamaPanel = nullptr;  // of the same screen

  void RefreshEquipments();
  // Read from the tab bar on each call, so there is no second copy of the choice to keep in step.
  BagTab Shown() const { return tabEquipments->Value<BagTab>(); }
  std::string SpaceText(const Label& label);

  ItemList SelectedItems() const;
  void SelectOrDeselectEquipmentToDecompose(const ItemPtr& item);

  void Created() override;
  void Deactivated() override { EndDecomposeMode(); }

 private:
  void Changed() { node->GetInParents<UIPopup>()->Redraw(); }
  void RefreshOrbs();
  void RefreshTama();
  void OnEquipment(const ItemPtr& item);
  void OnTama(const ItemPtr& tama);
  void PickToDecompose(const ItemPtr& item);
  void EnableDecomposeMode();
  void EndDecomposeMode();
  bool IsSelected(const ItemPtr& item) const;
  void OnSortEquipments();
  void OnDecompose();
  void OnUpgrade();
  void OnMerge();

  Ref<SlotGrid> grid;
  Ref<UITableView> tableOrbs, tableTamas;
  Ref<Node> goDecomposeOverlay;

  ItemList hasOrbItems, hasTamaItems;
  OrbOrder orbOrder = OrbOrder::ID;
  TamaOrder tamaOrder = TamaOrder::LEVEL;
  int64_t selectedTama = 0;
  bool decomposeMode = false;
  // Ids, not item pointers; SelectedItems() is what hands out items.
  std::vector<int64_t> selectedItems;
};
