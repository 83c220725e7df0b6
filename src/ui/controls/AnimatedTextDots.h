#pragma once
#include "engine/elements/Label.h"

// A label that counts up to "..." again and again, behind words that say what is being waited for.
class AnimatedTextDots : public Label {
  FIELDS(Label, dots, parent)
 public:
  int dots = 3;
  Maybe<Label> parent;  // it stays behind these words, which stand in the middle of their label

  void Activated() override;
  void Started() override;
  void Follow() override;

 private:
  Routine Count();
};
