#pragma once
#include "ui/UIPopup.h"
#include "ui/controls/AnimatedButton.h"

// The player can switch off the dots of the upper buttons, with the menu's, and those of the lower ones.
ENUM(BadgeSwitch, Top, Bottom, None)

// A button of the lobby that opens a screen, and wears a red dot while a BadgeSource of that name has news:
//
//   <MenuButton icon="knapsack-ink" text="Lobby_Bag" ScreenButton.opens="Popup_Inventory"
//               ScreenButton.badge="Inventory"/>
class ScreenButton : public Component {
  FIELDS(Component, opens, badge, badgeSwitch)
 public:
  std::string opens;  // see PopupHost::ShowPopup
  std::string badge;
  BadgeSwitch badgeSwitch = BadgeSwitch::Top;

  static bool IsDotOnMenu();  // on the button of the menu

  void Created() override;
  void LateUpdate() override;

 private:
  bool WearsDot() const;

  Ref<AnimatedButton> button;
  bool isBadgeShown = false;
};
