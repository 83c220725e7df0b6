#pragma once
#include "ui/UIPopup.h"

// Below the menu button: everything that has no button of its own on the display. What it opens takes its place.
class Popup_LobbyMenu : public UIPopup {
  FIELDS(UIPopup)
  ACTIONS(OnQuit)
 public:
  void OnQuit();

  void HandleEvent(const GameEvent& event) override;
};
