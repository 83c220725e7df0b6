#pragma once
#include "engine/elements/Label.h"
#include "engine/figures/Particles.h"

// Calls out a new wave: a stroke of ink unrolls, stays for a moment and fades.
class WaveBanner : public Component {
  FIELDS(Component, stroke, txtWave, fxPen)
 public:
  void Show(int wave);

 private:
  Ref<Node> stroke;
  Ref<Label> txtWave;
  Ref<Particles> fxPen;

  float fullWidth = 0;  // of the stroke, as its file says; 0 before the first wave
};
