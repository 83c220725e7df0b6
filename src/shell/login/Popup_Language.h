#pragma once
#include "ui/UIPopup.h"

// Lets the player choose another language than the device's. It speaks after the next start.
class Popup_Language : public UIPopup {
  FIELDS(UIPopup, cellTemplate)
 public:
  void Started() override;
  void SetLanguage(int language);  // a SystemLanguage, or -1 for the device's

 private:
  void AddCell(std::string_view text, int language);

  Ref<Node> cellTemplate;
};
