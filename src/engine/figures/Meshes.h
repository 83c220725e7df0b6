#pragma once
// Surfaces whose shape is made while the game runs: the ribbon behind something fast, beams, sectors of a circle.
#include "engine/figures/Curve.h"
#include "engine/stage/Drawable.h"

// A ribbon along the way that its node has gone. The picture's right end is the newest.
class Trail : public Drawable {
  FIELDS(Drawable, picture, seconds, width, widths, colors, additive)
 public:
  const Picture* picture = nullptr;  // none: plain
  float seconds = 0.3f;              // how long each piece of it stays
  float width = 0.3f;                // in the node's units
  Curve<float> widths{1, 0};         // shares of the width, from the node to the end
  Curve<Color> colors{Color(), Color().WithAlpha(0)};
  bool additive = true;

  void Clear();  // e.g. after a jump

  void Activated() override { Clear(); }
  void Follow() override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;

 private:
  struct Point {
    Vec2 at;  // seen from the root
    double made;
  };
  struct Edge {
    Vec2 left, right;
    float share;  // of the way from the node to the end
  };
  std::vector<Point> points;  // the oldest first
  std::vector<Edge> edges;
};

// Reaches from its node to the right. The picture keeps its shape and is repeated along the way.
class Beam : public Drawable {
  FIELDS(Drawable, picture, length, width, scroll, additive)
 public:
  const Picture* picture = nullptr;
  float length = 1, width = 0.3f;  // in the node's units
  float scroll = 0;                // pictures a second, away from the node
  bool additive = true;

  void Draw(Painter& painter) override;
  Rect Bounds() const override { return {0, -width / 2, length, width}; }
};

// A long picture that is bent along a way and in which waves run, such as a dragon's body. Its left end lies at the
// first point, and its right end keeps still.
class Ribbon : public Drawable {
  FIELDS(Drawable, picture, way, width, wave, waves, speed, additive)
 public:
  const Picture* picture = nullptr;
  std::vector<Vec2> way;  // evenly spaced points of a curve, in the node's units
  float width = 1;
  float wave = 0, waves = 2, speed = 1;  // their height, how many there are, and how many pass a second
  bool additive = false;

  void Draw(Painter& painter) override;
  Rect Bounds() const override;

 private:
  Vec2 At(float share) const;  // of the way, at rest
};

// A part of a ring, or of a disc when the inner radius is 0: from straight up, clockwise by `theta` radians. The
// picture lies along it: its lower edge on the inner arc, its left one where the sector begins.
class FanMesh : public Drawable {
  FIELDS(Drawable, picture, outerRadius, innerRadius, theta, slices, additive)
 public:
  const Picture* picture = nullptr;
  float outerRadius = 1, innerRadius = 0, theta = 1;
  int slices = 3;
  bool additive = false;

  void Draw(Painter& painter) override;
  Rect Bounds() const override { return {-outerRadius, -outerRadius, 2 * outerRadius, 2 * outerRadius}; }
};
