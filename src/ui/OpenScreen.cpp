#include "ui/OpenScreen.h"

#include "core/Localization.h"
#include "core/Parse.h"
#include "engine/template/Template.h"
#include "ui/PopupHost.h"

bool HasScreen(std::string_view link) { return HasTemplate(Utility::WithoutToken(link)); }

Ref<UIPopup> OpenScreen(std::string_view link) {
  return HasScreen(link) ? PopupHost::Get().ShowPopup(link) : Ref<UIPopup>();
}

void OpenScreenOrSay(std::string_view link) {
  if (HasScreen(link))
    OpenScreen(link);
  else
    PopupHost::Get().ShowToast(L("Lobby_NotOpenYet"));
}
