#pragma once
// How the screens of pets are opened. Most go by links: "Popup_Pet" and "Popup_Pet:SLOT", "Popup_PetInfo:DATAID",
// and by the id of an owned pet "Popup_Pet_Feed:ID" and "Popup_Pet_Skill_Selector:ID".
#include <functional>
#include <vector>

#include "engine/object/OwnedCall.h"
#include "shell/items/ItemRules.h"

class Component;

void ShowPetGrowth(const network::TItem& pet);  // one of the two screens for that

// How the pet with this data id turns into its next form. Afterwards an open pet screen forgets what was chosen there.
void ShowPetPromotion(int dataID, OwnedCall<> closed = {});
void ForgetChosenPets();
void ForgetChosenPet();  // only in the slot that is shown

// `chosen` hears a pet's id, 0 to take `currentID` out of its slot, or -1 for nothing.
void ChooseDispatchPet(int64_t currentID, OwnedCall<int64_t> chosen);

using PetIDs = std::vector<int64_t>;
struct PetChoice {
  PetIDs available, selected;
  // One more test before a pet is added. With `verbose` it tells the player why not.
  std::function<bool(const network::TItem& pet, const PetIDs& selected, bool verbose)> accepts;
  OwnedCall<const PetIDs&> confirmed;
  int defaultSelectedGrade = 0;  // an option of the filter: 0 for all, 1 for the lowest grade that the player has
};
void SelectPets(PetChoice choice);
