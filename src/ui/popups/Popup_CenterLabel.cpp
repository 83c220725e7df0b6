#include "ui/popups/Popup_CenterLabel.h"

REGISTER(Popup_CenterLabel)

void Popup_CenterLabel::Initialize(std::string_view text, Color color, bool isEvent) {
  (isEvent ? panelEvent : panelDefault)->GetInChildren<Label>()->color = color;
  Initialize(text, isEvent);
}

void Popup_CenterLabel::Initialize(std::string_view text, bool isEvent) {
  constexpr float seconds = 2, drift = 15;  // a second
  panelDefault->SetActive(!isEvent);
  panelEvent->SetActive(isEvent);
  (isEvent ? panelEvent : panelDefault)->GetInChildren<Label>()->SetText(text);
  contents->SetPosition({0, -500});
  contents->SetScale(0.5f);
  ScaleTo(contents.Get(), 1, fadeSeconds);
  MoveBy(contents.Get(), {0, 60}, fadeSeconds).Then([this] {
    const float left = seconds + fadeSeconds;
    MoveBy(contents.Get(), {0, drift * left}, left).SetEase(Ease::Linear);
  });
  ShowFor(fadeSeconds + seconds);
}
