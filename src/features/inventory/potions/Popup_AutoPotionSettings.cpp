// When the potion of a quick slot is drunk by itself: "Popup_AutoPotionSettings:SLOT".
#include "core/EventBehaviour.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "engine/controls/CustomToggle.h"
#include "engine/controls/Slider.h"
#include "features/inventory/potions/QuickSlots.h"
#include "items/cells/Cell_Item.h"
#include "prefs/GameSettings.h"
#include "ui/UIPopup.h"

// Edits when a quick slot's potion is drunk by itself: one switch for HP, one for MP, and a
// threshold that both share. The slot from the token picks one of two sets of settings through
// Threshold, ForHP and ForMP, so handlers and redraw work on the same set. A change is stored at
// once, and Refresh shows what is stored.
class Popup_AutoPotionSettings : public UIPopup {
  FIELDS(UIPopup, cell, toggleHP, toggleMP, txtAutoPotionHP, txtAutoPotionMP, slider)
  ACTIONS(OnSwitch)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // Any number but 0 means the second slot: "1" and "7" both give 1, while a missing or
    // unreadable token gives 0.
    slot = Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0) != 0;
  }

  void Created() override {
    UIPopup::Created();
    toggleHP->onValueChanged.Set(this, [this](bool on) { ForHP().Set(on); });
    toggleMP->onValueChanged.Set(this, [this](bool on) { ForMP().Set(on); });
    slider->onValueChanged.Set(this, [this](float share) {
      Threshold().Set(share);
      Refresh();
    });
  }

  void Refresh() override {
    cell->Refresh(QuickSlots::ItemIn(slot));
    // Set without notice here and below, or showing a value would store it again, and the slider's
    // handler would call Refresh from within Refresh.
    toggleHP->SetIsOnWithoutNotify(ForHP().Get());
    toggleMP->SetIsOnWithoutNotify(ForMP().Get());
    slider->SetSilently(Threshold().Get());
    // Rounded down: 0.379 reads as 37.
    int percent = int(Utility::RoundDown(slider->Value() * 100, 0));
    txtAutoPotionHP->SetText(L("Popup_AutoPotionSettings_HP", percent));
    txtAutoPotionMP->SetText(L("Popup_AutoPotionSettings_MP", percent));
  }

 private:
  GamePrefs<float>& Threshold() { return slot ? gameSettings.autoPotionAt2 : gameSettings.autoPotionAt; }
  GamePrefs<bool>& ForHP() { return slot ? gameSettings.autoPotionForHP2 : gameSettings.autoPotionForHP; }
  GamePrefs<bool>& ForMP() { return slot ? gameSettings.autoPotionForMP2 : gameSettings.autoPotionForMP; }
  void OnSwitch() {
    if (!blockHide) ChoosePotion(slot);
  }

  Ref<Cell_Item> cell;
  Ref<CustomToggle> toggleHP, toggleMP;
  Ref<Label> txtAutoPotionHP, txtAutoPotionMP;
  Ref<Slider> slider;

  int slot = 0;
};
REGISTER(Popup_AutoPotionSettings)
