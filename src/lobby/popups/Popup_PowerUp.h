#pragma once
#include "engine/elements/Label.h"
#include "ui/popups/PassingNotice.h"

// Says in passing that the player's combat power has grown.
class Popup_PowerUp : public PassingNotice {
  FIELDS(PassingNotice, txtCurrentPower, txtUpgradedPower)
 public:
  void Initialize(float before, float now);
  void UpdateNewPower(float now);  // it does not stay longer for that

 private:
  Ref<Label> txtCurrentPower, txtUpgradedPower;

  float power = 0, shown = 0;  // now, and when the player last saw it
};
