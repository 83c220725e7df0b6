#pragma once
#include "engine/elements/Label.h"

// A number that rolls to its new value.
class RollingNumber : public Label {
  FIELDS(Label, number, seconds)
 public:
  float seconds = 0.35f;
  std::function<std::string(double)> format;  // else whole numbers in groups: 12,408,350

  double Number() const { return number; }  // the one it rolls to
  void SetNumber(double to);
  void SetAtOnce(double to);

  void Created() override { SetAtOnce(number); }

 private:
  void Show(double now);

  double number = 0, shown = 0;
  Tween rolling;
};
