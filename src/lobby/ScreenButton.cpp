#include "lobby/ScreenButton.h"

#include "core/Localization.h"
#include "engine/template/Template.h"

REGISTER(ScreenButton)

bool HasScreen(std::string_view link) { return HasTemplate(link.substr(0, link.find(':'))); }

Ref<UIPopup> OpenScreen(std::string_view link) {
  return HasScreen(link) ? PopupHost::Get().ShowPopup(link) : Ref<UIPopup>();
}

void OpenScreenOrSay(std::string_view link) {
  if (HasScreen(link))
    OpenScreen(link);
  else
    PopupHost::Get().ShowToast(L("Lobby_NotOpenYet"));
}

void ScreenButton::Created() {
  button = node->Get<AnimatedButton>();
  button->click.Add(this, [this] { OpenScreenOrSay(opens); });
  if (!stays && !HasScreen(opens)) node->SetActive(false);
}

void ScreenButton::LateUpdate() {
  bool isShown = MainBadges::IsShown(badge);
  if (isShown != std::exchange(isBadgeShown, isShown)) button->SetBadges(isShown);
}
