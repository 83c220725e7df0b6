#pragma once
// Keeps a figure in sight while something stands in front of its upper half: there, and only there, it is drawn again,
// darker and with a bright line around it. Whatever may cover it is drawn between the figure and this node: units and
// trees, and the effects above them. What only flies past it does not count, unless it is as large as a mountain.
//
//   <CoveredOutline layer="Game_UI" order="700"/>
#include "engine/figures/Imprint.h"
#include "engine/stage/DrawList.h"

class CoveredOutline : public Drawable {
  FIELDS(Drawable, width, shade)
 public:
  Ref<Node> figure;                  // sorts itself; see SortByY
  float width = 0.05f;               // of the line, in world units; it has `color`
  Color shade{0.82f, 0.82f, 0.95f};  // multiplies the figure

  void Draw(Painter& painter) override;
  Rect Bounds() const override { return {}; }  // wherever the figure is

 private:
  bool FindCovers(const Rect& upperHalf);
  void DrawLine(Painter& painter, const Matrix& place) const;

  Imprint imprint, covers;
  std::vector<InFront> inFront;
  double seenAt = 0;      // Time().game; the last time
  bool isBuried = false;  // what covers it is far larger than it
};
