/*
 * Opens a screen on a click and compares the state of its badge source with the dot on show in
 * each frame.
 */
#include "lobby/display/ScreenButton.h"

#include "prefs/GameSettings.h"
#include "shell/BadgeSource.h"
#include "ui/OpenScreen.h"

REGISTER(ScreenButton)

static bool IsOn(BadgeSwitch which) {
  return which == BadgeSwitch::None ||
         (which == BadgeSwitch::Top ? gameSettings.topBadge : gameSettings.bottomBadge).Get();
}

bool ScreenButton::WearsDot() const { return !badge.empty() && IsOn(badgeSwitch) && BadgeSource::HasNews(badge); }

bool ScreenButton::IsDotOnMenu() {
  constexpr const char* counted[] = {"Mailbox", "Achievements", "Event", "Friends", "Clan", "Collection"};
  // Follows the switch of the upper buttons, so turning that off darkens the menu's dot too.
  return IsOn(BadgeSwitch::Top) && std::ranges::any_of(counted, BadgeSource::HasNews);
}

void ScreenButton::Created() {
  button = node->Get<AnimatedButton>();
  button->onClick.Add(this, [this] { OpenScreen(opens); });
}

void ScreenButton::LateUpdate() {
  // The button is touched only when the state changes.
  if (bool isShown = WearsDot(); isShown != std::exchange(isBadgeShown, isShown)) button->SetBadges(isShown);
}
