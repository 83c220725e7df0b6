#pragma once
#include "engine/elements/Label.h"

// A label that counts up to "..." again and again, behind words that say what is being waited for.
class AnimatedTextDots : public Label {
  FIELDS(Label, dots)
 public:
  int dots = 3;

  void Activated() override;

 private:
  Routine Count();
};
