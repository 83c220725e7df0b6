#include "ui/PopupHost.h"

#include "ui/UIPopup.h"

namespace {

class Nobody final : public PopupHost {
} nobody;

}  // namespace

PopupHost* PopupHost::current = &nobody;

Ref<UIPopup> PopupHost::ShowPopup(std::string_view link) { return Open(link); }
