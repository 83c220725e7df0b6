#pragma once
#include "engine/controls/Slider.h"
#include "engine/elements/Image.h"
#include "engine/frame/Tween.h"

// A value that is only read. It glides to where it is set, and what was lost stays pale for a moment.
class Bar : public Slider {
  FIELDS(Slider, level, pale)
 public:
  Maybe<Image> level, pale;

  void Started() override { isShown = true; }

 protected:
  void Refresh() override;

 private:
  bool isShown = false;  // before that nothing glides
  Tween levelMotion, paleMotion;
};
