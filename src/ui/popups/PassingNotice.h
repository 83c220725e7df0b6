#pragma once
#include "ui/UIPopup.h"

// A screen that fades in, stays for a while and goes by itself. Its file says touchable="false", so that touches reach
// what lies behind it.
class PassingNotice : public UIPopup {
  FIELDS(UIPopup)
 public:
  void HideAnimated();

 protected:
  static constexpr float fadeSeconds = 0.2f;
  void ShowFor(float seconds);  // without the time in which it fades out
};
