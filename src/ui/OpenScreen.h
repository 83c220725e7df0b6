#pragma once
// Screens by their links (see PopupHost::ShowPopup), for callers that must do without those that the game lacks.
#include <string_view>

#include "ui/UIPopup.h"

bool HasScreen(std::string_view link);           // what stands behind a colon does not matter
Ref<UIPopup> OpenScreen(std::string_view link);  // nothing happens when there is none
void OpenScreenOrSay(std::string_view link);     // for a press, which has to be answered
