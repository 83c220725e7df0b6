#pragma once
#include "engine/controls/TextInput.h"
#include "engine/elements/Label.h"
#include "ui/UIPopup.h"

// Deletes the player's account, once they have written their name and confirmed it.
class Popup_DeleteAccount : public UIPopup {
  FIELDS(UIPopup, panelInput, input, txtDesc)
 public:
  void Started() override;
  void Refresh() override;
  void OnOK() override;

 private:
  static void ForgetPlayer();

  Ref<Node> panelInput;
  Ref<TextInput> input;
  Ref<Label> txtDesc;
  std::string name;        // to be written
  bool isConfirm = false;  // the second step
};
