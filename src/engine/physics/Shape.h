#pragma once
// Shapes on the plane: whether two touch, how deep, and how far one can go until it meets the other.
#include <array>
#include <limits>
#include <span>
#include <variant>

#include "engine/base/Math.h"

// All that lies within `radius` of the convex hull of the corners: a circle has one corner, a capsule two.
struct Hull {
  static constexpr int MaxCorners = 8;

  static Hull Circle(float radius, Vec2 center = {});
  static Hull Capsule(Vec2 from, Vec2 to, float radius);
  static Hull Box(Vec2 size, Vec2 center = {});
  static Hull Polygon(std::span<const Vec2> points);  // the hull of the points; throws if it has too many corners

  std::array<Vec2, MaxCorners> corners{};  // counter-clockwise
  int count = 0;
  float radius = 0;
};

// A fan or a piece of a ring, up to a full one: from one direction counter-clockwise to the other.
struct Sector {
  Sector(float innerRadius, float outerRadius, float startDegrees, float sweepDegrees, Vec2 center = {});

  Vec2 center, start, end;  // directions of length 1
  float inner, outer;
  bool wide;  // more than a half turn
};

using Shape = std::variant<Hull, Sector>;

// Round parts stay round: they grow by the larger of the two scales.
Shape Placed(const Shape& shape, const Matrix& at);
Shape Shifted(const Shape& shape, Vec2 way);
Rect BoundsOf(const Shape& shape);

inline constexpr float NeverTouches = std::numeric_limits<float>::infinity();

// How far `a` gets in `direction` (of length 1) until it touches `b`: 0 if it does so already, NeverTouches if not
// within `length`. Two sectors are only compared where they are.
float DistanceUntilTouch(const Shape& a, Vec2 direction, float length, const Shape& b);
inline bool AreTouching(const Shape& a, const Shape& b) { return DistanceUntilTouch(a, {}, 0, b) == 0; }

struct Separation {
  float distance;  // negative: how deep they are in each other
  Vec2 normal;     // the shortest way for `a` to get away from `b`
};
Separation SeparationOf(const Hull& a, const Hull& b);
// The middle of where they touch, on the edge of `b`.
Vec2 TouchingPoint(const Hull& a, const Hull& b, Vec2 normal);
