// To pick several pets at once.
#include "features/pets/PetCareRules.h"
#include "features/pets/PetParts.h"
#include "features/pets/Pets.h"
#include "net/messages/items.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"

using network::TItem;

// choice.selected is the one record of what is picked. Taps and the select-all button change it
// and redraw, and Refresh derives both tables and the state of the button from it.
class Popup_SelectPet : public UIPopup {
  FIELDS(UIPopup, tableSelected, tableList, btOk)
  ACTIONS(OnSelectAll, OnConfirm)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void Initialize(PetChoice choice) {
    this->choice = std::move(choice);
    tableList->SelectOption(this->choice.defaultSelectedGrade);
    // With nothing to pick from, the popup explains itself and confirms at once, so the caller
    // still gets its answer.
    if (!this->choice.available.empty()) return;
    GameManager::Get().ShowToast(L("Popup_SelectPet_Unavailable"));
    OnConfirm();
  }

  void Refresh() override {
    // Pets that are gone are dropped first, so that the loop below puts no null into the list.
    std::erase_if(choice.selected, [](int64_t id) { return !FindPet(id); });
    ItemList selected;
    for (int64_t id : choice.selected) selected.push_back(FindPet(id));
    auto mark = [this](const TItem& pet, Cell_Pet& cell) {
      cell.ShowSelected(IsSelected(pet.id())).ShowDimmed(!IsAvailable(pet.id()));
    };
    tableSelected->Show(this, selected, 0, [this](int64_t id) { Remove(id); });
    tableList->Show(this, GetOrderedPetList(), mark, [this](int64_t id) { Toggle(id); });
    btOk->SetInteractable(!selected.empty());
  }

 private:
  bool IsAvailable(int64_t id) const { return std::ranges::count(choice.available, id) > 0; }
  bool IsSelected(int64_t id) const { return std::ranges::count(choice.selected, id) > 0; }

  // With verbose the player is told why a pet may not go. The select-all button passes false, or
  // it would raise a message for each pet refused.
  bool Selectable(const TItem& pet, bool verbose) const {
    const Verdict mayGo = MayPartWith(*MyPlayer::Get(), pet.id());
    if (verbose && !mayGo) GameManager::Get().ShowToast(TextOf(mayGo));
    return bool(mayGo);
  }

  void Add(const TItem& pet, bool verbose) {
    // The caller's rule is optional. It sees the pets picked so far, so it can refuse one more.
    if (!choice.accepts || choice.accepts(pet, choice.selected, verbose)) choice.selected.push_back(pet.id());
  }

  void Remove(int64_t id) {
    std::erase(choice.selected, id);
    Redraw();
  }

  void Toggle(int64_t id) {
    const ItemPtr pet = FindPet(id);
    if (!pet || !IsAvailable(id) || !Selectable(*pet, true)) return;
    if (IsSelected(id)) return Remove(id);
    Add(*pet, true);
    Redraw();
  }

  void OnSelectAll() {
    ItemList pets = GetOrderedPetList(
        [this](const TItem& pet) { return IsAvailable(pet.id()) && tableList->Passes(pet) && Selectable(pet, false); });
    // Low levels are offered first: pets of level 5, 1 and 3 are added as 1, 3, 5, and a rule that
    // stops at two keeps 1 and 3. Being stable, the sort leaves equal levels in their listed
    // order.
    std::ranges::stable_sort(pets, {}, &TItem::level);
    // The earlier picks are replaced, not added to, so no pet gets in twice.
    choice.selected.clear();
    for (const ItemPtr& pet : pets) Add(*pet, false);
    Redraw();
  }

  void OnConfirm() {
    choice.confirmed(choice.selected);
    Hide();
  }

  Ref<PetGrid> tableSelected, tableList;
  Ref<AnimatedButton> btOk;

  PetChoice choice;
};
REGISTER(Popup_SelectPet)

void SelectPets(PetChoice choice) { GameManager::Get().ShowPopup<Popup_SelectPet>()->Initialize(std::move(choice)); }
