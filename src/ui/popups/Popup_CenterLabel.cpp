/*
 * Writes the words into one of two panels, lets them grow during a quick first move, and then
 * drifts them slowly until the notice has faded out.
 */
#include "ui/popups/Popup_CenterLabel.h"

REGISTER(Popup_CenterLabel)

void Popup_CenterLabel::Initialize(std::string_view text, Color color, bool isEvent) { Show(text, color, isEvent); }
void Popup_CenterLabel::Initialize(std::string_view text, bool isEvent) { Show(text, {}, isEvent); }

void Popup_CenterLabel::SetPanel(bool isEvent) {
  panelDefault->SetActive(!isEvent);
  panelEvent->SetActive(isEvent);
}

void Popup_CenterLabel::Set(Node& panel, std::string_view text, std::optional<Color> color) {
  Label& words = *panel.GetInChildren<Label>();
  words.SetText(text);
  // Without a colour the label keeps the one it has.
  if (color) words.color = *color;
}

void Popup_CenterLabel::Show(std::string_view text, std::optional<Color> color, bool isEvent) {
  constexpr float seconds = 2, drift = 15;  // a second
  SetPanel(isEvent);
  isEvent ? SetEvent(text, color) : SetDefault(text, color);
  contents->SetPosition({0, -500});
  contents->SetScale(0.5f);
  ScaleTo(contents.Get(), 1, fadeSeconds);
  MoveBy(contents.Get(), {0, 60}, fadeSeconds).Then([this] {
    // The drift also covers the fade-out: 2.2 seconds at 15 a second make 33 units.
    const float left = seconds + fadeSeconds;
    MoveBy(contents.Get(), {0, drift * left}, left).SetEase(Ease::Linear);
  });
  ShowFor(fadeSeconds + seconds);
}

void Popup_CenterLabel::TweenerAllKill() {
  // The words move on one node and fade on another, so both need stopping.
  StopTweens(contents.Get());
  StopTweens(node);
}
