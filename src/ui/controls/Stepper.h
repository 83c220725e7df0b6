#pragma once
// How many: minus, the count, plus and "Max". Held, a button counts on, ever faster, unless its
// `pressAvailable` is off.
//   <Stepper name="Count" onValueChanged="OnCount"/>       count->SetRange(1, owned);   int wanted = count->Value();
// `step` is what one press adds; most="false" leaves "Max" out.
#include "engine/elements/Label.h"
#include "ui/controls/AnimatedButton.h"

class Stepper : public ValueControl<int> {
  FIELDS(ValueControl<int>, min, max, step, stopsAtEnds, btLess, btMore, btMost, txtCount)
  ACTIONS(OnMost)
 public:
  int step = 1;
  bool stopsAtEnds = false;  // a button that leads no further is off

  // Moves a value that lies outside; with `max` below `min` it stays at `min`.
  void SetRange(int min, int max);

  void Created() override;
  bool TakesPress() const override { return false; }

 protected:
  int Fitting(int wanted) const override;
  void Refresh() override;

 private:
  void Step(int64_t by);
  void OnMost() { Set(max); }

  int min = 1, max = 99;
  Ref<AnimatedButton> btLess, btMore;
  Maybe<AnimatedButton> btMost;
  Ref<Label> txtCount;
};
