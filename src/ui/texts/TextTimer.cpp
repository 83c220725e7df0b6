/*
 * Runs a label between a start and a target, showing the time passed or the time left. Setting
 * either time enables the component and refreshes it at once; afterwards LateUpdate refreshes it
 * whenever the ticking second changes. HandleTick writes the label first and then calls the update
 * callback, or the expiry callback once the target is reached.
 */
#include "ui/texts/TextTimer.h"

#include <algorithm>

#include "ui/texts/GameTexts.h"

REGISTER(TextTimer)

void TextTimer::SetStartTimeAt(ServerMoment start) {
  startTimeAt = start;
  SetEnabled(true);
  HandleTick();
}

void TextTimer::SetTargetTimeAt(ServerMoment end) {
  targetTimeAt = end;
  // A start that is already there stays, so a later target only moves the end.
  if (!startTimeAt) startTimeAt = {end.Clock(), end.Clock().ServerTime()};
  SetEnabled(true);
  HandleTick();
}

void TextTimer::SetUpdateTimeCallback(Component* owner, std::function<void(int, int)> call) {
  updated.Set(owner, std::move(call));
  HandleTick();
}

void TextTimer::SetExpiredCallback(Component* owner, std::function<void()> call) {
  expired.Set(owner, std::move(call));
  HandleTick();
}

void TextTimer::Created() {
  if (!startTimeAt && !targetTimeAt) SetEnabled(false);  // until it has a time
}

void TextTimer::LateUpdate() {
  if (TickingTime() != shownTime) HandleTick();
}

void TextTimer::HandleTick() {
  auto* label = node->Get<Label>();
  if (!label || !IsEnabled() || (!startTimeAt && !targetTimeAt)) return;
  shownTime = TickingTime();
  int pending = Pending(), remain = Remain();
  auto total = int64_t(std::ceil(targetTimeAt.Time() - startTimeAt.Time()));
  if (displayTime == DisplayTime::PENDING_TIME) {
    // Held at the total: 170 seconds passed of 150 are told as 150.
    label->SetText(TimeToText(appendTotalTime ? int(std::min<int64_t>(pending, total)) : pending));
  } else {
    label->SetText(TimeOrInfinity(appendTotalTime ? std::max(remain, 0) : remain, *label));
  }
  if (appendTotalTime) label->SetText(label->Text() + " / " + TimeOrInfinity(total, *label));
  if (remain >= 1) {
    // Without a target the remaining time is INT_MAX, so this goes on and nothing expires.
    updated(pending, remain);
  } else if (std::exchange(expiredTargetTimeAt, targetTimeAt) != targetTimeAt) {
    expired();
  }
}

std::string TextTimer::TimeToText(int seconds) const {
  return seconds < 0 ? "" : CountdownFormat{type, formatDigit, formatKey}.ToText(seconds);
}

std::string TextTimer::TimeOrInfinity(int64_t seconds, const Label& label) const {
  return seconds < infinityMarkDeltaTime ? TimeToText(int(seconds)) : Utility::GetInfiniteSign(label);
}
