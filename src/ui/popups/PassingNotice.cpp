/*
 * Fades a screen in and, after the given time, fades it out and hides it.
 */
#include "ui/popups/PassingNotice.h"

#include "engine/frame/Routine.h"

void PassingNotice::ShowFor(float seconds) {
  node->opacity = 0;
  FadeTo(node, 1, fadeSeconds);
  After(this, seconds, [this] { HideAnimated(); });
}

void PassingNotice::HideAnimated() {
  StopTweens(node);
  FadeTo(node, 0, fadeSeconds).Then([this] { Hide(); });
}
