#include "lobby/popups/Popup_PowerUp.h"

#include "core/Format.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"

REGISTER(Popup_PowerUp)

void Popup_PowerUp::Initialize(float before, float now) {
  power = before;
  UpdateNewPower(now);
  ShowFor(2);
}

// What nobody has seen yet adds up.
void Popup_PowerUp::UpdateNewPower(float now) {
  if (node->opacity > 0 || shown == 0) shown = power;
  power = now;
  constexpr float little = 0.01f, quiet = 0.7f;
  node->SetScale(now - shown < now * little ? quiet : 1);
  std::string format = GameData::Get().GetString("UpgradedPowerFormat", "+{0}");
  txtCurrentPower->SetText(Utility::ToUnitString(now));
  txtUpgradedPower->SetText(Utility::SFormat(format, Utility::ToUnitString(now - shown), Utility::ToUnitString(now)));
  for (Node* words : {txtCurrentPower->node, txtUpgradedPower->node}) {
    StopTweens(words, true);
    Punch(words, {1, 1}, 0.1f, 1);
  }
}
