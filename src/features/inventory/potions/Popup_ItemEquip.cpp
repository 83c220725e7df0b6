// Chooses the quick slot for a potion.
#include "features/inventory/OwnedItemScreen.h"
#include "features/inventory/potions/QuickSlots.h"
#include "net/messages/items.pb.h"

class Popup_ItemEquip : public OwnedItemScreen {
  FIELDS(OwnedItemScreen, useItemButtons)
  ACTIONS(Equip)
 private:
  void Draw() override;
  void Equip(int slot) { QuickSlots::Equip(this, *Item(), slot); }

  std::vector<Ref<Cell_Item>> useItemButtons;
};
REGISTER(Popup_ItemEquip)

void Popup_ItemEquip::Draw() {
  OwnedItemScreen::Draw();
  for (int slot = 0; slot < std::ssize(useItemButtons); slot++)
    At(useItemButtons, slot)->Refresh(QuickSlots::ItemIn(slot));
}
