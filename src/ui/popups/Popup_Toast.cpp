/*
 * Fills a toast and moves it for its showing time plus the fade.
 */
#include "ui/popups/Popup_Toast.h"

REGISTER(Popup_Toast)

void Popup_Toast::Initialize(std::string_view words, float seconds) {
  text->SetText(words);
  MoveBy(contents.Get(), {0, 100}, seconds + fadeSeconds);
  ShowFor(seconds);
}
