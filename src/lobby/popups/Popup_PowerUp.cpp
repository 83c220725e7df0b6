#include "lobby/popups/Popup_PowerUp.h"

#include "core/Format.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "engine/elements/OnItsSide.h"
#include "shell/GameManager.h"
#include "world/Popup_UnitDialog.h"

REGISTER(Popup_PowerUp)

void Popup_PowerUp::Initialize(float before, float now) {
  power = before;
  UpdateNewPower(now);
}

void Popup_PowerUp::UpdateNewPower(float now) {
  const float gain = now - std::exchange(power, now);
  const std::string format = GameData::Get().GetString("UpgradedPowerFormat", "+{0}");
  txtCurrentPower->SetText(Utility::ToUnitString(now));
  txtUpgradedPower->SetText(Utility::SFormat(format, Utility::ToUnitString(gain), Utility::ToUnitString(now)));
  for (Node* words : {txtCurrentPower->node, txtUpgradedPower->node}) {
    FinishTweens(words);
    Punch(words, {1, 1}, 0.1f, 1).SetEase(Ease::InOutBack);
  }
}

// What one reads and taps on a screen stands below its title. A menu has none. On a phone's side, what somebody says on
// the field stands where else this would.
void Popup_PowerUp::HandleEvent(const GameEvent& event) {
  UIPopup::HandleEvent(event);
  if (event.type != GameEventType::POPUP_SHOWN) return;
  auto hasTitle = [](auto& popup) { return popup->blockRaycasts && popup->node->Find("Title"); };
  const bool isOverSpeech = LiesOnItsSide() && GameManager::Get().GetPopup<Popup_UnitDialog>();
  if (isOverSpeech || std::ranges::any_of(GameManager::Get().Popups(), hasTitle)) cgToast->SetParent(goOnTitle.Get());
}

void Popup_PowerUp::Started() {
  UIPopup::Started();
  Run(Appear());
}

Routine Popup_PowerUp::Appear() {
  cgToast->opacity = 0;
  Tween fadeIn = FadeTo(cgToast.Get(), 1, fadeTime).SetEase(fadeEase);
  MoveTo(cgToast.Get(), appearTargetAnchoredPos, appearTime).SetEase(appearEase);
  co_await Seconds(popupHoldTime);
  fadeIn.Stop();
  co_await FadeTo(cgToast.Get(), 0, fadeTime).SetEase(fadeEase);
  Hide();
}
