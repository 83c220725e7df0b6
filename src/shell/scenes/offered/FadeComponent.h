#pragma once
// A picture over the whole screen that fades in and out, and another one that shows while a scene is on its way.
#include "engine/elements/Image.h"

class FadeComponent : public Component {
  FIELDS(Component, BG, LoadingBG, Alpha, Delay)
 public:
  Maybe<Image> BG, LoadingBG;
  float Alpha = 0;
  float Delay = 0.5f;  // so much of what is left passes in a second

  void Fade(float start, float end, float rate = 1);

  void Started() override { alphaTarget = Alpha; }
  void Update() override;

 private:
  float alphaTarget = 0;
};
