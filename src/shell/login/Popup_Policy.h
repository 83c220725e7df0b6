#pragma once
#include "engine/controls/Button.h"
#include "engine/controls/CustomToggle.h"
#include "ui/UIPopup.h"

// The terms of service and the privacy policy, to be agreed to once or only to be read.
class Popup_Policy : public UIPopup {
  FIELDS(UIPopup, toggleTerms, togglePrivacy, btConfirm)
  ACTIONS(OnToggleTermsNPrivacy, OnLinkTerms, OnLinkPrivacy)
 public:
  void Initialize(bool needConfirm);  // then it stays until the server knows that the player agrees
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { Initialize(tokens[0] == "confirm"); }

  void OnToggleTermsNPrivacy();
  void OnLinkTerms();
  void OnLinkPrivacy();
  void OnOK() override;

 private:
  Ref<CustomToggle> toggleTerms, togglePrivacy;
  Ref<Button> btConfirm;
  bool needConfirm = false;
};
