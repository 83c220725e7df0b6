/*
 * Keeps a label counting down to a server moment. The setters and LateUpdate all lead to
 * HandleTick, which writes the label, then calls the end action and last the update action.
 * LateUpdate does so only when the whole second has changed.
 */
#include "ui/texts/TextTimeLeft.h"

#include "core/Localization.h"
#include "ui/controls/AnimatedTextDots.h"

REGISTER(TextTimeLeft)

void TextTimeLeft::SetTargetTimeAt(ServerMoment end) {
  targetTimeAt = end;
  HandleTick();
}

void TextTimeLeft::SetUpdateAction(Component* owner, std::function<void(int)> call) {
  updated.Set(owner, std::move(call));
  HandleTick();
}

void TextTimeLeft::SetEndAction(Component* owner, std::function<void()> call) {
  ended.Set(owner, std::move(call));
  HandleTick();
}

void TextTimeLeft::LateUpdate() {
  if (Time() != shownTime) HandleTick();
}

void TextTimeLeft::HandleTick() {
  auto* label = node->Get<Label>();
  if (!label || !IsEnabled()) return;
  const int time = shownTime = Time();
  const bool isOver = time < 0;
  if (!dynamic_cast<AnimatedTextDots*>(label)) Show(*label, time);
  // The target is noted before the call, so its end is told once even if the action sets another.
  // Second 0 still counts as time left; -1 is the first that is over.
  if (isOver && targetTimeAt && std::exchange(endedTargetTimeAt, targetTimeAt) != targetTimeAt) ended();
  updated(shownTime);  // who heard of the end may have set another target
}

void TextTimeLeft::Show(Label& label, int time) {
  const bool isInfinite = time >= 0 && isMarkInfinity && time >= markingLimit;
  ShowInfinity(label, isInfinite);
  if (time < 0) {
    label.SetText(isEndText ? L(endKey) : "");
  } else if (!isInfinite) {
    label.SetText(CountdownFormat{type, count, formatKey}.ToText(time));
  }
}

// The sign is small, so it gets larger letters.
void TextTimeLeft::ShowInfinity(Label& label, bool on) {
  if (on) label.SetText("∞");
  // Only a change goes on, since enlarging twice would save the large size as the usual one.
  if (on == (usualFontSize > 0)) return;
  if (on) {
    usualFontSize = label.font.units;
    label.font.units *= 1.76f;
  } else {
    label.font.units = std::exchange(usualFontSize, 0);
  }
  label.node->LayoutChanged();
}
