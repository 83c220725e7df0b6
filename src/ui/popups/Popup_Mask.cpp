/*
 * Takes a mask through covering and uncovering, or holds it dark or clear for a time, and then
 * hides the screen.
 */
#include "ui/popups/Popup_Mask.h"

#include "engine/frame/Tween.h"

REGISTER(Popup_Mask)

RoutineHandle Popup_Mask::Initialize(float fadeOutDuration, float fadeInDuration, float, FadeType fadeType) {
  return Run(Play(fadeOutDuration, fadeInDuration, fadeType));
}

Routine Popup_Mask::Play(float cover, float uncover, FadeType type) {
  cgMask->opacity = type == FadeType::Out;
  switch (type) {
    case FadeType::In:
      if (uncover >= 0) co_await FadeTo(cgMask.Get(), 0, uncover);
      break;
    case FadeType::Out:
      if (cover >= 0) co_await FadeTo(cgMask.Get(), 1, cover);
      break;
    case FadeType::Both:
      if (cover > 0) co_await FadeTo(cgMask.Get(), 1, cover);
      // With a cover time of 0 the fade is skipped, and this darkens the screen at once.
      cgMask->opacity = 1;
      if (uncover > 0) co_await FadeTo(cgMask.Get(), 0, uncover);
      break;
  }
  Hide();
}
