// The way to all that concerns pets. Its three pages keep themselves up to date.
#include "features/pets/Pets.h"
#include "features/pets/Tab_Pet_Info.h"
#include "shell/GameManager.h"
#include "world/GameContainer.h"

ENUM(PetTab, INFO, MANAGE, DISPATCH)

class Popup_Pet : public UIPopup {
  FIELDS(UIPopup, tab, info)
 public:
  Ref<Tab_Pet_Info> info;

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // A popup that is already hidden, as Activated does on a field without pets, ignores the link.
    if (!IsOpen()) return;
    tab->SetSelected(PetTab::INFO);
    // The number is limited to the range of int before it becomes a slot. A link without one gives
    // 0, TAB_SUPPORT_A, while 2 selects TAB_COMBAT_A.
    info->tabMain->SetSelected(PetSlot(Saturate<int>(FirstToken(tokens))));
  }

  void Created() override {
    UIPopup::Created();
    tab->onChanged.Set(this, [this] {  // each page begins at its top
      for (ScrollRectEx* list : node->AllInChildren<ScrollRectEx>()) {
        // Lists on inactive pages keep their position.
        if (list->node->IsActive()) list->SetVerticalPosition(1);
      }
    });
  }

  void Activated() override {
    UIPopup::Activated();
    const GameContainer* field = GameContainer::Get();
    // Without a field there is no tag to forbid pets, so the popup stays open.
    if (!field || !field->HasTag(Tag::NO_PET)) return;
    GameManager::Get().ShowToast(L("Popup_Pet_NotAvailableOnMap"));
    Hide();
  }

 private:
  Ref<UITabBar_Old> tab;
};
REGISTER(Popup_Pet)

void ForgetChosenPets() {
  // With no such popup there is no choice to clear.
  if (Ref<Popup_Pet> screen = GameManager::Get().GetPopup<Popup_Pet>()) screen->info->Clear();
}

void ForgetChosenPet() {
  if (Ref<Popup_Pet> screen = GameManager::Get().GetPopup<Popup_Pet>()) screen->info->SetTitemSelected(nullptr);
}
