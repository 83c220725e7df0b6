#pragma once
#include "engine/controls/Slider.h"
#include "engine/elements/Image.h"
#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"

// A value that is only read. It glides to where it is set, and what was lost stays pale for a moment.
class Bar : public Slider {
  FIELDS(Slider, level, pale, glide, ease, dropsAtOnce)
 public:
  Maybe<Image> level, pale;
  float glide = 0.35f;  // seconds
  Ease ease = Ease::OutCubic;
  bool dropsAtOnce = false;  // of a loss only the pale part glides, without a pause

  void Jump(float to);  // without gliding

  void Activated() override {
    if (HasStarted()) shownIn = Time().frame;  // a kept screen again, or a row of another
  }
  void Started() override { shownIn = Time().frame; }

 protected:
  void Refresh() override;

 private:
  uint64_t shownIn = UINT64_MAX;  // up to the end of this frame, in which its screen starts too, nothing glides
  Tween levelMotion, paleMotion;
};
