#pragma once
#include "engine/elements/Label.h"
#include "engine/frame/Routine.h"
#include "ui/UIPopup.h"

// Says in passing that the player's combat power has grown.
class Popup_PowerUp : public UIPopup {
  FIELDS(UIPopup, cgToast, goOnTitle, txtCurrentPower, txtUpgradedPower, appearTime, appearTargetAnchoredPos,
         appearEase, fadeTime, fadeEase, popupHoldTime)
 public:
  void Initialize(float before, float now);
  void UpdateNewPower(float now);  // it does not stay longer for that

  void HandleEvent(const GameEvent& event) override;
  void Started() override;

 private:
  Routine Appear();

  float appearTime = 1, fadeTime = 1, popupHoldTime = 1;
  Vec2 appearTargetAnchoredPos;
  Ease appearEase = Ease::OutQuad, fadeEase = Ease::OutQuad;

  Ref<Node> cgToast, goOnTitle;
  Ref<Label> txtCurrentPower, txtUpgradedPower;

  float power = 0;
};
