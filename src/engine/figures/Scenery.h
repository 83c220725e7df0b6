#pragma once
// What makes a large place quick to write, and lets the eye rest in it.
#include "engine/stage/Drawable.h"

// Repeats its children all over an area, or along a line: always at the same places, which keep their distance.
//
//   <Strew area="30 12" count="20" seed="4" sizes="0.8 1.2"><Pine/><Sprite picture="bush"/></Strew>
//   <Strew line="-9,0 0,2 12,1" step="2.5" drift="0 0.6"><Sprite picture="ground-dab-a"/></Strew>
class Strew : public Component {
  FIELDS(Component, area, count, line, step, drift, sizes, turn, mirrored, seed)
 public:
  Vec2 area;               // world units around the node
  int count = 0;           // in the area
  std::vector<Vec2> line;  // its corners, seen from the node
  float step = 1;          // from one to the next along the line
  Vec2 drift;              // how far they stray from it, to both sides
  Vec2 sizes{1, 1};        // each child's scale, times something between these
  float turn = 0;          // degrees, to both sides
  bool mirrored = true;    // every other one, by chance
  uint32_t seed = 1;

  void Created() override;

 private:
  std::vector<Vec2> PlacesInArea();
  std::vector<Vec2> PlacesOnLine();
  float Random(float from, float to);
};

// Darkens what the field shows towards its edges, so that the controls over them can be read.
class FieldEdges : public Drawable {
  FIELDS(Drawable, top, bottom, sides)
 public:
  float top = 0.85f, bottom = 0.8f, sides = 0.5f;  // how much, at the very edge

  void Draw(Painter& painter) override;
  Rect Bounds() const override;
};
