#pragma once
#include "engine/draw/Painter.h"
#include "engine/object/Layout.h"

// A component that draws something at its node, and can be found by a press there.
class Drawable : public LayoutPart {
  FIELDS(LayoutPart, color, touchable, touchPadding)
 public:
  Color color;
  bool touchable = true;
  Borders touchPadding;  // makes the area that a press finds larger, or smaller when negative

  // Draws in the node's own units, seen from its pivot. Called only after the layout, when something of it may show.
  virtual void Draw(Painter& painter) = 0;
  // What it may draw on, in the same units. Nothing outside the screen and its masks is drawn at all. On the field a
  // size of 0 means anywhere.
  virtual Rect Bounds() const { return node->LaidRect(); }
  static constexpr Rect Nowhere{0, 0, -1e-6f, -1e-6f};  // there is nothing to draw at this moment
  virtual bool IsHit(Vec2 point) const;

  Drawable* AsDrawable() final { return this; }
  virtual bool IsMask() const { return false; }
};

// Only what lies inside the node's rectangle, or inside the shape of `picture`, is visible of the nodes below it.
class Mask : public Drawable {
  FIELDS(Drawable, picture, inverted)
 public:
  const Picture* picture = nullptr;
  bool inverted = false;  // only what lies outside

  void Draw(Painter& painter) override;
  bool IsMask() const override { return true; }
};

// Raises a subtree above what it stands in, without another parent: it leaves the masks above it and keeps its layout
// and opacity.
void Lift(Node* node, Layer layer, int order = 0);
