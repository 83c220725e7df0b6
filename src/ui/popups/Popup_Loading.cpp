/*
 * Shows a turning wheel and a text, with a percentage and a cancel button that stay hidden until
 * asked for.
 */
#include "ui/popups/Popup_Loading.h"

#include "core/Localization.h"
#include "engine/base/Log.h"

REGISTER(Popup_Loading)

void Popup_Loading::Created() {
  UIPopup::Created();
  Reset();
  btCancel->node->SetActive(false);
  SetText("Loading");
  TurnTo(wheel.Get(), -360, 2).SetEase(Ease::Linear).SetLoops(-1).SetRealTime();
  LogInfo("Popup_Loading");
}

void Popup_Loading::SetText(std::string_view key) { text->SetText(L(key)); }

void Popup_Loading::Reset() { txtProgress->node->SetActive(false); }

void Popup_Loading::ShowProgress(float progress) {
  txtProgress->node->SetActive(true);
  // Fractions are cut off, so 0.999 shows 99%.
  txtProgress->SetText(Utility::SFormat("{0}%", int(Clamp01(progress) * 100)));
}

void Popup_Loading::ShowCancel(Component* owner, bool visible, std::function<void()> callback) {
  btCancel->node->SetActive(visible);
  // Cleared first, so that a call without a callback also drops the former one.
  btCancel->onClick.Clear();
  if (callback) btCancel->SetOnClick(owner, std::move(callback));
}
