#pragma once
#include "core/ServerMoment.h"
#include "engine/elements/Label.h"
#include "engine/object/Event.h"
#include "ui/texts/CountdownText.h"

// Counts down in the label on its node:
//   <Label name="TimeLeft" TextTimeLeft.type="HHMMSS" TextTimeLeft.count="2"/>
//
//   txtTimeLeft->SetEndAction(this, [this] { Refresh(); });
//   txtTimeLeft->SetTargetTimeAt({worldClock, item.until_at()});
//
// On AnimatedTextDots it only tells of the time. Switch the component off while something else writes into the label.
class TextTimeLeft : public Component {
  FIELDS(Component, type, count, formatKey, isEndText, endKey, isMarkInfinity, markingLimit, updated, ended)
 public:
  using Type = CountdownType;
  Type type = Type::FORMAT_KEY;
  int count = 0;
  std::string formatKey = "TimeLeft_F";
  bool isEndText = false;  // what it says afterwards; else nothing
  std::string endKey = "TextTimeLeft_End";
  bool isMarkInfinity = false;  // from so many seconds on it says "∞"
  int markingLimit = 0;

  ServerMoment TargetTimeAt() const { return targetTimeAt; }
  void SetTargetTimeAt(ServerMoment end);
  int Time() const { return SecondsUntil(targetTimeAt); }

  // Now and whenever another second begins: the seconds that are left.
  void SetUpdateAction(Component* owner, std::function<void(int)> call);
  // Once for each target: in the second after it. One that was reached before does not count.
  void SetEndAction(Component* owner, std::function<void()> call);

  void HandleTick();  // shows and tells the present time
  void LateUpdate() override;

 private:
  void Show(Label& label, int time);
  void ShowInfinity(Label& label, bool on);

  Event<int> updated;
  Event<> ended;
  ServerMoment targetTimeAt, endedTargetTimeAt;
  int shownTime = 0;
  float usualFontSize = 0;  // 0 while the label has it
};
