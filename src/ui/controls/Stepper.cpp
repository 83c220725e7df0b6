/*
 * Turns presses into steps of a count and switches the buttons by where it stands in its range.
 */
#include "ui/controls/Stepper.h"

#include <algorithm>
#include <string>

REGISTER(Stepper)

void Stepper::Created() {
  value = Fitting(value);
  (btLess->pressAvailable ? btLess->onAutoClick : btLess->onClick).Set(this, [this] { Step(-step); });
  (btMore->pressAvailable ? btMore->onAutoClick : btMore->onClick).Set(this, [this] { Step(step); });
  ValueControl::Created();
}

void Stepper::SetRange(int least, int most) {
  min = least;
  max = std::max(least, most);
  Set(value);
  Refresh();
}

// Added in 64 bits, then clamped: INT_MAX plus 1 stays INT_MAX instead of overflowing.
void Stepper::Step(int64_t by) { Set(int(std::clamp<int64_t>(value + by, INT_MIN, INT_MAX))); }

// The lower end wins: with 1 to 0, a wanted 5 gives 0, then 1.
int Stepper::Fitting(int wanted) const { return std::max(min, std::min(wanted, max)); }

void Stepper::Refresh() {
  ValueControl::Refresh();
  const bool isOn = State() != "off";
  txtCount->SetText(std::to_string(value));
  btLess->SetInteractable(isOn && (value > min || !stopsAtEnds));
  btMore->SetInteractable(isOn && (value < max || !stopsAtEnds));
  if (btMost) btMost->SetInteractable(isOn && max > 0);
}
