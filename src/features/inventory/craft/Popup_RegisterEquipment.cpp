// Picks pieces out of the equipment bag.
#include "data/ResourceItem.h"
#include "features/equipment/Equipment.h"
#include "features/inventory/bag/SlotGrid.h"
#include "features/inventory/craft/Pickers.h"
#include "net/messages/items.pb.h"
#include "shell/GameManager.h"
#include "shell/player/PlayerItems.h"

// PickEquipment opens the popup and then fills the public fields. A tap on a suitable piece leads
// through its info screen to Register, and a tap on a registered piece takes it back. OnOK hands
// over the ids.
class Popup_RegisterEquipment : public UIPopup {
  FIELDS(UIPopup, grid, txtRegistered, btOk)
  REDRAWS_ON(LOCKED_EQUIPMENT_UPDATED, MY_PLAYER_UPDATED)
 public:
  int targetParentID = 0, targetLevel = 0, requiredCount = 1;
  std::vector<int64_t> except;
  Picked callback;

  void Created() override {
    UIPopup::Created();
    grid->filled.Set(this, [this](Cell_Item& cell) {
      const ItemPtr& item = cell.titem;
      cell.ShowEquipped(item && IsWorn(*item))
          .ShowLocked(item && IsLocked(item->id()))
          .ShowDimmed(item && IsDisabled(*item));
      cell.ShowSelected(item && std::ranges::count(registered, item->id()) > 0);
    });
    grid->tapped.Set(this, [this](const ItemPtr& item) { OnItem(item); });
  }

  void Refresh() override {
    txtRegistered->SetText(L("Popup_RegisterEquipment_Registered", registered.size(), requiredCount));
    // Exactly the required number, since fewer would leave the recipe short.
    btOk->SetInteractable(std::ssize(registered) == requiredCount);
    grid->Refresh();
  }

  void OnOK() override {
    callback(registered);
    UIPopup::OnOK();
  }

 private:
  bool IsDisabled(const network::TItem& item) const {
    const ResourceItem* kind = GetData(item);
    // Pieces of another family, below the target level or already used elsewhere are dimmed and
    // ignore taps. For a target level of 5, a +4 piece is refused and a +7 piece is accepted.
    return !kind || kind->parentID != targetParentID || item.level() < targetLevel ||
           std::ranges::count(except, item.id()) > 0;
  }

  void OnItem(const ItemPtr& item) {
    if (IsDisabled(*item)) return;
    // Tested after IsDisabled, so the message appears just for pieces that would otherwise fit.
    if (IsWorn(*item)) return Utility::ToToast("Popup_RegisterEquipment_EquippedAlert");
    if (std::erase(registered, item->id()) > 0) return Refresh();
    // The info screen answers later, when this popup may be gone; hence the copied id and the
    // Alive() test.
    auto confirmed = [this, id = item->id()] {
      if (Alive()) Register(id);
    };
    ShowEquipmentInfo(item, EquipmentMode::REGISTER, {this, confirmed});
  }

  void Register(int64_t id) {
    if (std::ranges::count(registered, id) == 0) registered.push_back(id);
    // The oldest choice makes room: with 2 required, [a, b] plus c becomes [b, c]. With 1
    // required, a new piece replaces the previous one.
    if (std::ssize(registered) > requiredCount) registered.erase(registered.begin());
    Refresh();
  }

  Ref<SlotGrid> grid;
  Ref<Label> txtRegistered;
  Ref<AnimatedButton> btOk;

  std::vector<int64_t> registered;
};
REGISTER(Popup_RegisterEquipment)

void PickEquipment(int targetParentID, int targetLevel, int requiredCount, std::vector<int64_t> except, Picked picked) {
  auto picker = GameManager::Get().ShowPopup<Popup_RegisterEquipment>();
  picker->targetParentID = targetParentID;
  picker->targetLevel = targetLevel;
  picker->requiredCount = requiredCount;
  picker->except = std::move(except);
  picker->callback = std::move(picked);
}
