#include "ui/OpenScreen.h"

#include "core/Parse.h"
#include "engine/template/Template.h"
#include "ui/PopupHost.h"

bool HasScreen(std::string_view link) { return HasTemplate(Utility::WithoutToken(link)); }

Ref<UIPopup> OpenScreen(std::string_view link) {
  return HasScreen(link) ? PopupHost::Get().ShowPopup(link) : Ref<UIPopup>();
}
