#include "engine/controls/Button.h"

#include "engine/frame/Time.h"

REGISTER(Button)

void Button::OnPress(const Touch& touch) {
  if (!IsInteractable()) return;
  isPressed = true;
  hasRepeated = false;
  if (isAnimated) {
    if (!motion.IsRunning()) restScale = node->Scale();
    motion.Stop();
    motion = ScaleTo(node, restScale * PressMotion().scale, PressMotion().shrinking).SetRealTime();
  }
  Refresh();
  if (repeats) repeating = Run(Repeat());
  pressed();
}

Routine Button::Repeat() {
  double begun = Time().real;
  co_await RealSeconds(repeatDelay);
  while (true) {
    hasRepeated = true;
    Click(true);
    co_await RealSeconds(RepeatInterval(Time().real - begun));
  }
}

void Button::OnCross(const Touch& touch) {
  if (!touch.isInside && (isPrecise || repeats)) LetGo();
}

void Button::OnRelease(const Touch& touch, bool inside) {
  repeating.Stop();
  bool wasPressed = std::exchange(isPressed, false);
  if (wasPressed) Refresh();
  if (wasPressed && isAnimated) {
    motion.Stop();
    motion = ScaleTo(node, restScale, PressMotion().growing).SetEase(PressMotion().growth).SetRealTime();
  }
  if (inside) Click(false);
  if (wasPressed) released(inside);
}

void Button::Click(bool isRepeated) { IsInteractable() ? click() : clickDisabled(); }

std::string_view Button::State() const {
  std::string_view state = Control::State();
  return state.empty() && isPressed ? "pressed" : state;
}
