#include "lobby/display/ScreenButton.h"

#include "ui/OpenScreen.h"

REGISTER(ScreenButton)

void ScreenButton::Created() {
  button = node->Get<AnimatedButton>();
  button->click.Add(this, [this] { OpenScreen(opens); });
}

void ScreenButton::LateUpdate() {
  bool isShown = MainBadges::IsShown(badge);
  if (isShown != std::exchange(isBadgeShown, isShown)) button->SetBadges(isShown);
}
