#include "shell/login/Popup_ServerInspection.h"

#include <algorithm>
#include <climits>

#include "core/Clock.h"
#include "core/TimeTexts.h"
#include "shell/GameManager.h"
#include "shell/login/LoginTexts.h"

REGISTER(Popup_ServerInspection)

void Popup_ServerInspection::Initialize(uint32_t untilAt) {
  int seconds = int(std::clamp(untilAt - Utility::GetSystemTime(), 0.0, double(INT_MAX)));
  txtTitle->SetText(LoginTexts::UnderMaintenance());
  txtDesc->SetText(LoginTexts::MaintenanceLeft(Utility::BeautyTimeHHMMSS(seconds, 2)));
}

void Popup_ServerInspection::Hide() {
  GameManager::Get().AppQuit();
  UIPopup::Hide();
}
