#pragma once
#include <cstdint>

#include "engine/elements/Label.h"
#include "ui/UIPopup.h"

// The servers are closed for a while. The game ends with this screen.
class Popup_ServerInspection : public UIPopup {
  FIELDS(UIPopup, txtTitle, txtDesc)
 public:
  void Initialize(uint32_t untilAt);  // seconds since 1970
  void Hide() override;

 private:
  Ref<Label> txtTitle, txtDesc;
};
