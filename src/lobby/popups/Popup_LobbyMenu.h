#pragma once
#include "ui/UIPopup.h"
#include "ui/controls/AnimatedButton.h"

// Below the menu button: everything that has no button of its own on the display. What it opens takes its place.
class Popup_LobbyMenu : public UIPopup {
  FIELDS(UIPopup, btQuickMove, btRankHonor, effectRankHonor)
 public:
  void HandleEvent(const GameEvent& event) override;
  void Started() override;

 private:
  void ShowTravel();
  void InitRankHonor();

  Ref<AnimatedButton> btQuickMove;
  Ref<Node> btRankHonor, effectRankHonor;
};
