#pragma once
// Plain shapes of one colour or two.
#include "engine/elements/Tones.h"
#include "engine/stage/Drawable.h"

// A rectangle.
class Box : public Drawable {
  FIELDS(Drawable, tones, sideways)
  Tones tones;            // multiply the colour
  bool sideways = false;  // they run from left to right

  void Draw(Painter& painter) override;
};

// A part of a ring around the middle of its node, or of a disc.
class Arc : public Drawable {
  FIELDS(Drawable, start, turn, share, thickness, tones)
  float start = 90;     // degrees; 90 is the top
  float turn = -360;    // from there, clockwise below 0
  float share = 1;      // how much of that is seen
  float thickness = 0;  // 0: a disc
  Tones tones;          // from the outer edge to the inner one

  void Draw(Painter& painter) override;
};
