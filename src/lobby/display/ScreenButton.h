#pragma once
#include "lobby/display/MainBadges.h"
#include "ui/UIPopup.h"
#include "ui/controls/AnimatedButton.h"

// A button of the lobby that opens a screen:
//
//   <MenuButton icon="knapsack-ink" text="Lobby_Bag" ScreenButton.opens="Popup_Inventory:-1"
//               ScreenButton.badge="Inventory"/>
class ScreenButton : public Component {
  FIELDS(Component, opens, badge)
 public:
  std::string opens;  // see PopupHost::ShowPopup
  MainBadge badge = MainBadge::None;

  void Created() override;
  void LateUpdate() override;

 private:
  Ref<AnimatedButton> button;
  bool isBadgeShown = false;
};
