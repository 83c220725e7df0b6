#include "ui/popups/Popup_CenterLabel.h"

REGISTER(Popup_CenterLabel)

void Popup_CenterLabel::Initialize(std::string_view words, Color color, bool isEvent) {
  text->color = color;
  Initialize(words, isEvent);
}

void Popup_CenterLabel::Initialize(std::string_view words, bool isEvent) {
  text->SetText(words);
  imgEvent->node->SetActive(isEvent);
  ShowFor(2);
}
