#pragma once
#include <climits>

#include "core/ServerMoment.h"
#include "engine/elements/Label.h"
#include "engine/object/Event.h"
#include "ui/texts/CountdownText.h"

// PENDING_TIME: since the start. REMAIN_TIME: until the target.
ENUM(DisplayTime, PENDING_TIME, REMAIN_TIME)

// Runs from a start to a target, both times of one server, in the label on its node. It may tell the whole time
// too: "01:40 / 02:30". Without a start it begins when it gets its target.
class TextTimer : public Component {
  FIELDS(Component, type, formatDigit, formatKey, displayTime, appendTotalTime, infinityMarkDeltaTime, updated, expired)
 public:
  using Type = CountdownType;
  using DisplayTime = ::DisplayTime;
  Type type = Type::FORMAT_KEY;
  int formatDigit = 0;  // see CountdownFormat::count
  std::string formatKey = "TimeLeft_F";
  DisplayTime displayTime = DisplayTime::REMAIN_TIME;
  bool appendTotalTime = false;
  int64_t infinityMarkDeltaTime = 1'000'000'000;  // so many seconds are told as "∞"

  void SetStartTimeAt(ServerMoment start);
  void SetTargetTimeAt(ServerMoment end);
  ServerMoment StartTimeAt() const { return startTimeAt; }
  ServerMoment TargetTimeAt() const { return targetTimeAt; }

  // Now and every second before the target: the seconds since the start and until the target.
  void SetUpdateTimeCallback(Component* owner, std::function<void(int, int)> call);
  // At the target, once for each.
  void SetExpiredCallback(Component* owner, std::function<void()> call);

  std::string TimeToText(int seconds) const;  // "" below 0

  void HandleTick();  // shows and tells the present time
  void Created() override;
  void LateUpdate() override;

 private:
  int Pending() const { return startTimeAt ? SecondsSince(startTimeAt) : 0; }
  int Remain() const { return targetTimeAt ? SecondsUntil(targetTimeAt) : INT_MAX; }
  int TickingTime() const { return targetTimeAt ? Remain() : Pending(); }
  std::string TimeOrInfinity(int64_t seconds, const Label& label) const;

  Event<int, int> updated;
  Event<> expired;
  ServerMoment startTimeAt, targetTimeAt, expiredTargetTimeAt;
  int shownTime = 0;
};
