// To choose the pet for a dispatch slot.
#include <array>

#include "data/ResourceItem.h"
#include "engine/controls/CustomToggle.h"
#include "features/pets/DispatchRules.h"
#include "features/pets/PetParts.h"
#include "features/pets/Pets.h"
#include "net/messages/items.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

using network::TItem;

// Keeps one chosen id and redraws everything from it. Taps and OK both go through
// DispatchAvailable, and the ways out that give an answer end in Report, which passes it to the
// callback: a pet's id, 0 or -1.
class Popup_DispatchPet : public UIPopup {
  FIELDS(UIPopup, cellPet, btPower, txtPower, btConsume, txtConsume, sliderCloseness, btOrderByGrade, btOrderByLevel,
         btOrderByCloseness, toggleOrderByGrade, toggleOrderByLevel, toggleOrderByCloseness, tableList, btOK, btCancel)
  ACTIONS(OnCancel2, OnSort, Redraw)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  // A pet already in the slot stays chosen. Otherwise the first candidate that is neither called
  // out nor dispatched is taken, and without one the popup answers -1 at once.
  void Initialize(int64_t prevID, OwnedCall<int64_t> callback) {
    this->prevID = selectedID = prevID;
    this->callback = std::move(callback);
    for (const ItemPtr& pet : GetOrderedPetList()) {
      if (selectedID == 0 && !MyPlayer::Get()->IsSpawned(pet->id()) && !IsDispatched(pet->id())) selectedID = pet->id();
    }
    if (selectedID != 0) return;
    GameManager::Get().ShowToast(L("Popup_DispatchPet_Unavailable"));
    Report(-1);
  }

  void Refresh() override {
    const ItemPtr pet = FindPet(selectedID);
    // The chosen pet can disappear with an update of the player; then there is nothing left to
    // confirm.
    if (!pet) return Report(-1);
    // One of the two buttons shows at a time: OK for a different pet, the other while the choice
    // is still the previous one.
    btOK->node->SetActive(selectedID != prevID);
    btCancel->node->SetActive(selectedID == prevID);
    RefreshPetOrder();
    RefreshPetInfo(pet);
    tableList->Show(this, GetOrderedPetList(), selectedID, [this](int64_t id) {
      // The pet is looked up again, as it may have changed since the row was drawn. Closeness is
      // not tested here, so a pet with too little can still be chosen and looked at; OK tests it.
      if (ItemPtr tapped = FindPet(id); tapped && DispatchAvailable(*tapped, false)) Select(id);
    });
  }

  void OnOK() override {
    if (ItemPtr pet = FindPet(selectedID); pet && DispatchAvailable(*pet, true)) Report(selectedID);
  }

  void OnCancel() override {
    PlayClick();
    Report(-1);
  }

 private:
  ItemList GetOrderedPetList() const {
    auto way = [](const Ref<CustomToggle>& toggle, bool descending) {
      // 0 leaves a criterion out, -1 sorts it descending and 1 ascending. The places in the list
      // below match those of isDescending.
      return !toggle->IsOn() ? 0 : descending ? -1 : 1;
    };
    return DispatchCandidates({way(toggleOrderByGrade, isDescending[0]), way(toggleOrderByLevel, isDescending[1]),
                               way(toggleOrderByCloseness, isDescending[2])});
  }

  void RefreshPetOrder() {
    size_t by = 0;
    // The buttons must stand in the order of isDescending, since `by` walks through both.
    for (auto& button : {btOrderByGrade, btOrderByLevel, btOrderByCloseness}) {
      button->node->Find("Up")->SetActive(!isDescending[by]);
      button->node->Find("Down")->SetActive(isDescending[by++]);
    }
  }

  void RefreshPetInfo(const ItemPtr& pet) {
    const ResourceItem& kind = *GetData(*pet);
    cellPet->Refresh(pet);
    txtPower->SetText(Utility::SFormat("{0}", kind.conquerPower));
    txtConsume->SetText(L("Popup_DispatchPet_Consume_F", Utility::SFormat("{0:F1}", kind.conquerClosenessPerMinute)));
    ExplainOnTap(*btPower, "Popup_DispatchPet_Power", "Popup_DispatchPet_Power_Desc");
    ExplainOnTap(*btConsume, "Popup_DispatchPet_Consume", "Popup_DispatchPet_Consume_Desc");
    // This is the stored closeness, the same number that DispatchAvailable compares.
    ShowAmounts(*sliderCloseness, pet->option().pet_option().closeness(), kind.maxCloseness);
  }

  // Besides answering, this tells the player the first obstacle. A pet that is called out gets an
  // offer to recall it, and the pet already in this slot is not refused for being dispatched.
  bool DispatchAvailable(const TItem& pet, bool checkBeforeSubmit) {
    // The minimum plus one minute of use: 1.5 and 10 make 11.5, so a closeness of 11 is refused
    // and 12 passes. An exact match passes too.
    const float least = GetData(pet)->conquerClosenessPerMinute + float(GetData(pet)->conquerMinCloseness);
    if (MyPlayer::Get()->IsSpawned(pet.id()))
      OfferRecall(pet.id());
    else if (IsDispatched(pet.id()) && pet.id() != prevID)
      GameManager::Get().ShowToast(L("Popup_DispatchPet_SelectFailed_Dispatched"));
    else if (checkBeforeSubmit && least > float(pet.option().pet_option().closeness()))
      GameManager::Get().ShowToast(L("Tab_Pet_Dispatch_DispatchFailed_MinCloseness", least));
    else
      return true;
    return false;
  }

  void OfferRecall(int64_t id) {
    Confirm(this, L("Popup_DispatchPet_SelectFailed_Spawned"), [this, id] {
      // The pet is chosen once the withdrawal has worked, so a declined or failed recall leaves
      // the old choice.
      UseCashItem(this, id, {.param1 = PetUse::WITHDRAW}, [this, id] { Select(id); }, {.skipRefreshEdge = true});
    });
  }

  void Select(int64_t id) {
    selectedID = id;
    Redraw();
  }

  void OnSort(int by) {
    // All three begin descending, so the first tap on a button turns its criterion to ascending.
    isDescending[size_t(by)] = !isDescending[size_t(by)];
    Redraw();
  }

  void OnCancel2() { Report(0); }

  void Report(int64_t id) {
    // The callback is moved into a local before hiding, so the field is already empty if hiding
    // leads back here, and the call does not depend on the popup's members.
    OwnedCall<int64_t> hearer = std::exchange(callback, {});
    Hide();
    hearer(id);
  }

  Ref<Cell_Pet> cellPet;
  Ref<AnimatedButton> btPower, btConsume, btOrderByGrade, btOrderByLevel, btOrderByCloseness, btOK, btCancel;
  Ref<CustomToggle> toggleOrderByGrade, toggleOrderByLevel, toggleOrderByCloseness;
  Ref<Label> txtPower, txtConsume;
  Ref<Bar> sliderCloseness;
  Ref<PetGrid> tableList;

  std::array<bool, 3> isDescending{true, true, true};  // by grade, level and closeness
  int64_t selectedID = 0, prevID = 0;
  OwnedCall<int64_t> callback;
};
REGISTER(Popup_DispatchPet)

void ChooseDispatchPet(int64_t currentID, OwnedCall<int64_t> chosen) {
  GameManager::Get().ShowPopup<Popup_DispatchPet>()->Initialize(currentID, std::move(chosen));
}
