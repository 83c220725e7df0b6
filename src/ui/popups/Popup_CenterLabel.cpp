#include "ui/popups/Popup_CenterLabel.h"

#include "engine/frame/Time.h"

REGISTER(Popup_CenterLabel)

void Popup_CenterLabel::Initialize(std::string_view text, Color color, bool isEvent) {
  Initialize(text, isEvent);
  (isEvent ? panelEvent : panelDefault)->GetInChildren<Label>()->color = color;
}

void Popup_CenterLabel::Initialize(std::string_view text, bool isEvent) {
  panelDefault->SetActive(!isEvent);
  panelEvent->SetActive(isEvent);
  (isEvent ? panelEvent : panelDefault)->GetInChildren<Label>()->SetText(text);
  contents->SetPosition({0, -500});
  contents->SetScale(0.5f);
  MoveBy(contents.Get(), {0, 60}, fadeSeconds).Then([this] { isDrifting = true; });
  ScaleTo(contents.Get(), 1, fadeSeconds);
  ShowFor(fadeSeconds + 2);
}

void Popup_CenterLabel::Update() {
  if (isDrifting) contents->SetY(contents->Position().y + 15 * Time().delta);
}
