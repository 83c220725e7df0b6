#pragma once
#include "engine/frame/Routine.h"
#include "ui/UIPopup.h"

// Covers the whole screen and uncovers it again, for what happens in between:
//   co_await ShowPopup<Popup_Mask>()->Initialize(0.5f, 0.5f);
class Popup_Mask : public UIPopup {
  FIELDS(UIPopup, cgMask)
 public:
  // Both covers and uncovers. In stays clear for `fadeInDuration` seconds and Out stays dark for `fadeOutDuration`.
  enum class FadeType { In, Out, Both };

  // Runs by itself and closes the screen at its end; whoever likes waits for it. `duration` has no effect.
  RoutineHandle Initialize(float fadeOutDuration, float fadeInDuration, float duration = 0,
                           FadeType fadeType = FadeType::Both);

 private:
  Routine Play(float cover, float uncover, FadeType type);

  Ref<Node> cgMask;
};
