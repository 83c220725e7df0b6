#pragma once
// What makes a large place quick to write, and lets the eye rest in it.
#include "engine/figures/Strewing.h"
#include "engine/stage/Drawable.h"

// Repeats its children all over an area, or along a line: always at the same places, which keep their distance.
//
//   <Strew area="30 12" count="20" seed="4" sizes="0.8 1.2"><Pine/><Sprite picture="bush"/></Strew>
//   <Strew line="-9,0 0,2 12,1" step="2.5" drift="0 0.6"><Sprite picture="ground-dab-a"/></Strew>
class Strew : public Component, public Strewing {
  FIELDS(Component, area, count, line, step, drift, sizes, turn, mirrored, seed)
 public:
  void Created() override;
};

// Darkens what the field shows towards its edges, so that the controls over them can be read.
class FieldEdges : public Drawable {
  FIELDS(Drawable, top, bottom, sides)
 public:
  float top = 0.85f, bottom = 0.8f, sides = 0.5f;  // how much, at the very edge

  void Draw(Painter& painter) override;
  Rect Bounds() const override;
};
