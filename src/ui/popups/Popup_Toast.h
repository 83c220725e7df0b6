#pragma once
#include "engine/elements/Label.h"
#include "ui/popups/PassingNotice.h"

// A short text that rises in the middle of the screen. Opened by GameManager::ShowToast.
class Popup_Toast : public PassingNotice {
  FIELDS(PassingNotice, text)
 public:
  void Initialize(std::string_view words, float seconds = 2);

 private:
  Ref<Label> text;
};
