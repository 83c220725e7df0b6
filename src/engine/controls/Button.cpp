/*
 * Turns the press, crossings and release of a finger into button events, a shrinking look and,
 * with `pressAvailable`, repeated clicks. OnPress starts the motion and the Repeat routine;
 * OnRelease stops that routine before it decides on a last click. `isInside` and `isClickCallable`
 * carry what the finger did in between.
 */
#include "engine/controls/Button.h"

#include "engine/frame/Time.h"

REGISTER(Button)

void Button::OnPress(const Touch& touch) {
  // Set even when the button is off, so that a release on it still reaches `onClickDisabled`.
  isInside = isClickCallable = true;
  hasRepeated = false;
  if (!IsInteractable()) return;
  isPressed = true;
  if (transition) Shrink();
  Refresh();
  if (pressAvailable) repeating = Run(Repeat());
  onButtonPressed();
}

void Button::Shrink() {
  // Read only at rest: a new press during the motion would otherwise take a half-shrunk scale for
  // the resting one, and the button would get smaller with each quick tap.
  if (!motion.IsRunning()) restScale = RestingScale(*node);
  motion.Stop();
  motion = ScaleTo(node, restScale * PressMotion().scale, PressMotion().shrinking).SetRealTime();
}

void Button::Grow() {
  motion.Stop();
  motion = ScaleTo(node, restScale, PressMotion().growing).SetEase(PressMotion().growth).SetRealTime();
}

double Button::HeldFor() const { return Time().real - pressedAt; }

// A finger may leave it and come back until the repetition begins; from then on that ends the press.
Routine Button::Repeat() {
  pressedAt = Time().real;
  co_await RealSeconds(pressStartDelay);
  while (enableAutoClick && isInside) {
    hasRepeated = true;
    if (isClickCallable) HandleClick(true);
    const double next = Time().real + PressInterval();
    // Leaving the button ends the wait early, and with it the loop.
    co_await Until{[this, next] { return !isInside || Time().real > next; }};
  }
  // Skipped when `enableAutoClick` was turned off: that ends the repetition, not the press.
  if (enableAutoClick) LetGo();
}

void Button::OnCross(const Touch& touch) {
  isInside = touch.isInside;
  // Coming back does not undo this, so with PRECISE a press that once left gives no click.
  if (!isInside && clickType == ClickType::PRECISE) isClickCallable = false;
}

void Button::OnRelease(const Touch& touch, bool inside) {
  repeating.Stop();
  bool wasPressed = std::exchange(isPressed, false);
  if (wasPressed) Refresh();
  if (wasPressed && transition) Grow();
  // Without `transition` the click comes last.
  const bool isClick = inside && isClickCallable;
  if (isClick && transition) HandleClick(false);
  if (wasPressed) onButtonReleased(inside);
  if (isClick && !transition) HandleClick(false);
  enableAutoClick = isClickCallable = true;
}

void Button::HandleClick(bool isAutomatic) { IsInteractable() ? onClick() : onClickDisabled(); }

std::string_view Button::State() const {
  std::string_view state = Control::State();
  return state.empty() && isPressed ? "pressed" : state;
}
