// One item of the bag, with what can be done with it.
#include "data/ResourceItem.h"
#include "features/inventory/OwnedItemScreen.h"
#include "net/messages/items.pb.h"
#include "units/controls/FieldButtons.h"

class Popup_Item : public OwnedItemScreen {
  FIELDS(OwnedItemScreen, cgButtons, panelPotionButtons, panelGachaButtons, btUseAll, btEquip)
  ACTIONS(OnUse, OnEquip)
 private:
  void Draw() override {
    OwnedItemScreen::Draw();
    bool isPotion = Row().type == ItemType::POTION;
    bool isForOptions =
        Row().ContainsTag(Tag::UTILITY_ADD_WEAPON_OPTIONS) || Row().ContainsTag(Tag::UTILITY_REROLL_WEAPON_OPTION);
    bool isUtility = Row().type == ItemType::UTILITY && !isForOptions;
    cgButtons->interactable = !IsExpired();
    panelPotionButtons->SetActive(isPotion || isUtility);
    panelGachaButtons->SetActive(Row().type == ItemType::GACHA);
    btEquip->node->SetActive(isPotion);
    btUseAll->node->SetActive(!isPotion);
  }

  void OnUse(bool all) {
    if (Row().type == ItemType::POTION)
      UseItemButton::UseItem(&Row(), {});
    else
      Use(all ? Item()->count() : 1);
  }

  void OnEquip() { Open("Popup_ItemEquip"); }

  Ref<Node> cgButtons, panelPotionButtons, panelGachaButtons;
  Ref<AnimatedButton> btUseAll, btEquip;
};
REGISTER(Popup_Item)
