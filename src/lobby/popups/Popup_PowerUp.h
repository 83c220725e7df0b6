#pragma once
#include "engine/elements/Label.h"
#include "ui/UIPopup.h"

// Says in passing that the player's combat power has grown.
class Popup_PowerUp : public UIPopup {
  FIELDS(UIPopup, cgToast, txtCurrentPower, txtUpgradedPower)
 public:
  void Initialize(float before, float now);
  void UpdateNewPower(float now);  // it does not stay longer for that

  void Started() override;

 private:
  Ref<Node> cgToast;
  Ref<Label> txtCurrentPower, txtUpgradedPower;

  float power = 0;
};
