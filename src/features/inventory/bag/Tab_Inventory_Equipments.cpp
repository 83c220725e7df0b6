#include "features/inventory/bag/Tab_Inventory_Equipments.h"

#include <fmt/format.h>

#include "core/Constants.h"
#include "data/GameData.h"
#include "features/equipment/Equipment.h"
#include "features/equipment/EquipmentRules.h"
#include "items/cells/Cell_Equipment.h"
#include "net/messages/players.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"
#include "ui/texts/GameTexts.h"

REGISTER(Tab_Inventory_Equipments)

constexpr const char* decomposeScreen = "Popup_DecomposeEquipment";

void Tab_Inventory_Equipments::Created() {
  tabEquipments->onTabSelected.Set(this, [this](int) {
    EndDecomposeMode();
    Changed();
  });
  grid->filled.Set(this, [this](Cell_Item& cell) {
    const ItemPtr& item = cell.titem;
    cell.ShowEquipped(item && IsWorn(*item)).ShowLocked(item && IsLocked(item->id())).ShowSelected(IsSelected(item));
  });
  grid->tapped.Set(this, [this](const ItemPtr& item) { OnEquipment(item); });
}

// --- The three lists

void Tab_Inventory_Equipments::RefreshEquipments() {
  switch (Shown()) {
    case TAB_EQUIPMENTS_ORB:
      RefreshOrbs();
      break;
    case TAB_EQUIPMENTS_TAMA:
      RefreshTama();
      break;
    default:
      grid->canDrag = !decomposeMode;
      grid->Refresh();
  }
}

std::string Tab_Inventory_Equipments::SpaceText(const Label& label) {
  if (Shown() == TAB_EQUIPMENTS_EQUIPMENT) return grid->SpaceText();
  const ItemList& listed = Shown() == TAB_EQUIPMENTS_ORB ? hasOrbItems : hasTamaItems;
  return Utility::SFormat("{0}/{1}", listed.size(), Utility::GetInfiniteSign(label));
}

void Tab_Inventory_Equipments::RefreshOrbs() {
  hasOrbItems = GetOrbs(orbOrder);
  tableOrbs->Initialize(
      this, int(hasOrbItems.size()), [this](int row, Cell_Item& cell) { cell.RefreshForOrb(At(hasOrbItems, row)); },
      [this](int row) { OpenScreen(fmt::format("Popup_RegisterOrb:{}:VIEW_ONLY", At(hasOrbItems, row)->id())); });
}

void Tab_Inventory_Equipments::RefreshTama() {
  hasTamaItems = GetTamas(tamaOrder);
  auto shown = std::ranges::find(hasTamaItems, selectedTama, &network::TItem::id);
  if (shown == hasTamaItems.end()) shown = hasTamaItems.begin();
  const ItemPtr tama = shown == hasTamaItems.end() ? nullptr : *shown;
  auto fill = [this, marked = tama ? tama->id() : 0](int row, Cell_Item& cell) {
    const ItemPtr& one = At(hasTamaItems, row);
    cell.RefreshForTama(one).ShowSelected(decomposeMode ? IsSelected(one) : one->id() == marked);
  };
  tableTamas->Initialize(this, int(hasTamaItems.size()), fill, [this](int row) { OnTama(At(hasTamaItems, row)); });
  const bool isInGear = tama && MyPlayer::Get()->registeredTamas.contains(tama->id());  // where it cannot be smelted
  selectedTama = tama && !isInGear ? tama->id() : 0;
  if (tamaPanel) tamaPanel->RefreshTamaSmelt(isInGear ? nullptr : tama);
}

void Tab_Inventory_Equipments::OnEquipment(const ItemPtr& item) {
  if (decomposeMode) return PickToDecompose(item);
  OpenScreen(fmt::format("Popup_EquipmentInfo:{}", item->id()));
}

void Tab_Inventory_Equipments::OnTama(const ItemPtr& tama) {
  if (tableTamas->IsDragging()) return;
  if (decomposeMode) return PickToDecompose(tama);
  selectedTama = tama->id();
  Changed();
}

void Tab_Inventory_Equipments::OnSortEquipments() {
  if (Shown() == TAB_EQUIPMENTS_EQUIPMENT) return grid->Sort();
  if (Shown() == TAB_EQUIPMENTS_ORB) orbOrder = NextOrder(orbOrder);
  if (Shown() == TAB_EQUIPMENTS_TAMA) tamaOrder = NextOrder(tamaOrder);
  Changed();
}

void Tab_Inventory_Equipments::OnUpgrade() {
  auto worn = SortClothesEquipmentsForUI(GetWornClothes());
  auto first = std::ranges::find_if(worn, [](auto* item) { return GetData(*item) != nullptr; });
  OpenScreen(fmt::format("Popup_UpgradeEquipment:{}", first == worn.end() ? 0 : (*first)->id()));
}

void Tab_Inventory_Equipments::OnMerge() { OpenScreen("Popup_MergeOrb"); }

// --- Taking apart

void Tab_Inventory_Equipments::OnDecompose() {
  bool areTamas = Shown() == TAB_EQUIPMENTS_TAMA;
  if (!HasScreen(decomposeScreen) || (areTamas && !GameData::Get().GetBool("CanUseTamaDecomposition", false))) {
    GameManager::Get().ShowAlert(L("ComingSoon"));
    return;
  }
  EnableDecomposeMode();
}

void Tab_Inventory_Equipments::EnableDecomposeMode() {
  if (decomposeMode) return;
  bool areTamas = Shown() == TAB_EQUIPMENTS_TAMA;
  Ref<UIPopup> screen = OpenScreen(fmt::format("{}:{}", decomposeScreen, areTamas ? "TAMA" : "EQUIPMENT"));
  if (!screen) return;
  auto setMode = [this](bool on) {
    decomposeMode = on;
    selectedItems.clear();
    goDecomposeOverlay->SetActive(on);
    Changed();
  };
  setMode(true);
  screen->onHide.Add(this, [setMode] { setMode(false); });
}

// Its screen stands beside the list from which one picks, and goes with it.
void Tab_Inventory_Equipments::EndDecomposeMode() {
  if (Ref<UIPopup> screen = decomposeMode ? GameManager::Get().GetPopup(decomposeScreen) : nullptr) screen->Hide();
}

void Tab_Inventory_Equipments::PickToDecompose(const ItemPtr& item) {
  // Whoever wears a piece of a preset reads of the preset.
  const Verdict isFree = IsFreeForOthers(*MyPlayer::Get(), *item), may = isFree ? MayDecompose(*item) : isFree;
  if (isFree && IsWorn(*item)) return Utility::ToToast("Popup_EquipmentInfo_DecomposeAlert");
  if (!may) return Utility::ToToast(TextOf(may));
  if (IsSelected(item) || !IsTamaRegistered(*item)) return SelectOrDeselectEquipmentToDecompose(item);
  Confirm(this, L("Popup_EquipmentInfo_DecomposeTamaWarning"),
          [this, item] { SelectOrDeselectEquipmentToDecompose(item); });
}

void Tab_Inventory_Equipments::SelectOrDeselectEquipmentToDecompose(const ItemPtr& item) {
  if (!item) return;
  EnableDecomposeMode();
  if (!decomposeMode) return;
  if (std::erase(selectedItems, item->id()) == 0) {
    selectedItems.push_back(item->id());
    if (selectedTama == item->id()) selectedTama = 0;
  }
  if (Ref<UIPopup> screen = GameManager::Get().GetPopup(decomposeScreen)) screen->Redraw();
  Changed();
}

bool Tab_Inventory_Equipments::IsSelected(const ItemPtr& item) const {
  return item && std::ranges::count(selectedItems, item->id()) > 0;
}

ItemList Tab_Inventory_Equipments::SelectedItems() const {
  ItemList items;
  for (int64_t id : selectedItems) {
    const ItemPtr& item = MyPlayer::Get()->GetItem(id);
    if (item && item->count() > 0) items.push_back(item);
  }
  return items;
}
