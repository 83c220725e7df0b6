#include "lobby/display/WaveBanner.h"

#include "core/Localization.h"
#include "shell/Sounds.h"

REGISTER(WaveBanner)

void WaveBanner::Show(int wave) {
  constexpr float unroll = 1, stay = 2.5f, fade = 0.5f;
  PlayFX("in_Banner");
  StopTweens(node);
  StopTweens(stroke.Get());
  node->SetActive(true);
  node->opacity = 1;
  txtWave->SetText(L("Wave", wave));
  fxPen->Restart();
  if (fullWidth == 0) fullWidth = stroke->WantedSize().x;
  stroke->SetWidth(0);
  SizeTo(stroke.Get(), {fullWidth, stroke->WantedSize().y}, unroll);
  FadeTo(node, 0, fade).SetDelay(stay).Then([this] { node->SetActive(false); });
}
