// Chooses the quick slot for a potion.
#include "features/inventory/OwnedItemScreen.h"
#include "features/inventory/potions/QuickSlots.h"
#include "net/messages/items.pb.h"
#include "units/controls/FieldButtons.h"

// Offers the quick slots for the potion of this screen: Draw shows what each one holds and ties
// its button to that slot, and a click passes potion and slot to QuickSlots::Equip, which sends
// the change.
class Popup_ItemEquip : public OwnedItemScreen {
  FIELDS(OwnedItemScreen, useItemButtons)
 private:
  void Draw() override {
    OwnedItemScreen::Draw();
    for (int slot = 0; slot < std::ssize(useItemButtons); slot++) {
      UseItemButton& button = *At(useItemButtons, slot);
      button.Refresh(QuickSlots::ItemIn(slot));
      button.Button().SetOnClick(this, [this, slot] { Equip(slot); });
    }
  }

  void Equip(int slot) {
    PlayClick();
    QuickSlots::Equip(this, *Item(), slot);
  }

  std::vector<Ref<UseItemButton>> useItemButtons;
};
REGISTER(Popup_ItemEquip)
