#pragma once
// Screens by their links (see PopupHost::ShowPopup). Those of tables and servers may be newer than this program.
#include <string_view>

#include "ui/UIPopup.h"

bool HasScreen(std::string_view link);           // what stands behind a colon does not matter
Ref<UIPopup> OpenScreen(std::string_view link);  // nothing happens when there is none
