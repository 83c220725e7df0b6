#include "engine/controls/Button.h"

#include "engine/frame/Time.h"

REGISTER(Button)

void Button::OnPress(const Touch& touch) {
  if (!IsInteractable()) return;
  isPressed = true;
  hasRepeated = false;
  if (transition) Shrink();
  Refresh();
  if (pressAvailable) repeating = Run(Repeat());
  onButtonPressed();
}

void Button::Shrink() {
  if (!motion.IsRunning()) restScale = node->Scale();
  motion.Stop();
  motion = ScaleTo(node, restScale * PressMotion().scale, PressMotion().shrinking).SetRealTime();
}

void Button::Grow() {
  motion.Stop();
  motion = ScaleTo(node, restScale, PressMotion().growing).SetEase(PressMotion().growth).SetRealTime();
}

Routine Button::Repeat() {
  double begun = Time().real;
  co_await RealSeconds(pressStartDelay);
  while (enableAutoClick) {
    hasRepeated = true;
    HandleClick(true);
    const double next = Time().real + PressInterval(Time().real - begun);
    co_await Until{[next] { return Time().real > next; }};
  }
}

void Button::OnCross(const Touch& touch) {
  if (!touch.isInside && (clickType == ClickType::PRECISE || pressAvailable)) LetGo();
}

void Button::OnRelease(const Touch& touch, bool inside) {
  repeating.Stop();
  bool wasPressed = std::exchange(isPressed, false);
  if (wasPressed) Refresh();
  if (wasPressed && transition) Grow();
  if (inside) HandleClick(false);
  if (wasPressed) onButtonReleased(inside);
  enableAutoClick = true;
}

void Button::HandleClick(bool isAutomatic) { IsInteractable() ? onClick() : onClickDisabled(); }

std::string_view Button::State() const {
  std::string_view state = Control::State();
  return state.empty() && isPressed ? "pressed" : state;
}
