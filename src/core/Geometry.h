#pragma once
// Turns, ranges, easing and interpolation, in single precision and in the order in which the servers compute them.
#include <cstdint>
#include <span>

#include "engine/base/Math.h"

struct Bounds {
  Vec3 center, extents;  // extents = half the size
};

struct IntVector3 {
  int x = 0, y = 0, z = 0;
  bool operator==(const IntVector3&) const = default;
};

namespace Utility {

// Angles turn the x axis towards the y axis; z stays.
Vec3 RotateVector2D(Vec3 point, Vec3 origin, float degrees);
Vec3 ZRotate(Vec3 vector, float radians);

Rect ToRect(const Bounds& bounds);
Vec2 ToVector2(std::span<const float> list);
Vec2 Normalize(Vec2 way);              // nothing for one of 1e-5 or less
bool IsNegativeInfinity(Vec2 vector);  // how a position that was never given is written

// From `from1`..`to1` to `from2`..`to2`. In spite of the name a value outside the first range ends outside the second.
float MapRangeClamped(float value, float from1, float to1, float from2 = 0, float to2 = 1);
float MapRangeClamped01(float value, float from, float to);
float ToReverse01(float value);
// Exactly 0 or 1 when the value is within 10^-digit of it, so that a bar looks empty or full. `digit` is 0 to 6.
float ToFitted(float value, int digit = 2);

float EaseInBack(float t, float overshoot = 1.70158f);
float EaseOutBack(float t, float overshoot = 1.70158f);
// An arc whose top is `height` above the middle of the straight line; it keeps falling after t = 1.
Vec2 Parabola(Vec2 start, Vec2 end, float height, float t);

// A curve through y1 (mu 0) and y2 (mu 1), shaped by their neighbours.
float ScalarCubicInterpolate(float y0, float y1, float y2, float y3, float mu);
Vec2 Vector2CubicInterpolate(Vec2 y0, Vec2 y1, Vec2 y2, Vec2 y3, float mu);
Vec3 Vector3CubicInterpolate(Vec3 y0, Vec3 y1, Vec3 y2, Vec3 y3, float mu);
// Tension 1 flattens the tangents; a positive bias leans them towards the earlier segment.
Vec3 HermiteInterpolate(Vec3 y0, Vec3 y1, Vec3 y2, Vec3 y3, float mu, float tension, float bias);

uint32_t ReverseBytes(uint32_t value);

}  // namespace Utility
