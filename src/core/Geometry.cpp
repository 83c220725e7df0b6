/*
 * Computes turns, range mappings, easing and curves as free functions without state. Both
 * rotations go through Turn, and the vector interpolations apply a scalar curve to each component.
 * The order of operations is part of the result: regrouping or simplifying a formula can change
 * the last bits of a float, and then devices or servers no longer agree.
 */
#include "core/Geometry.h"

#include <array>
#include <limits>

#include "engine/base/Guard.h"

namespace Utility {

constexpr float RadiansPerDegree = 0.017453292f, DegreesPerRadian = 57.29578f;

// By the unit quaternion of the angle: projectiles must turn to the same bits on every device.
static Vec3 Turn(Vec3 v, float radians) {
  float z = std::sin(radians * 0.5f), w = std::cos(radians * 0.5f);
  // 1 - zz equals the cosine and wz the sine, but rounded differently than direct calls. For 90
  // degrees both zz and wz are about 1, so (1, 0) turns to (0, 1).
  float zz = z * (z * 2), wz = w * (z * 2);
  return {(1 - zz) * v.x - wz * v.y, wz * v.x + (1 - zz) * v.y, v.z};
}

static float Hermite(float y0, float y1, float y2, float y3, float mu, float tension, float bias) {
  // m0 and m1 are the tangents at y1 and y2. The weights below give exactly y1 at mu 0 and y2 at
  // mu 1.
  float m0 = (y1 - y0) * (1 + bias) * (1 - tension) / 2 + (y2 - y1) * (1 - bias) * (1 - tension) / 2;
  float m1 = (y2 - y1) * (1 + bias) * (1 - tension) / 2 + (y3 - y2) * (1 - bias) * (1 - tension) / 2;
  float mu2 = mu * mu, mu3 = mu2 * mu;
  float a0 = 2 * mu3 - 3 * mu2 + 1, a1 = mu3 - 2 * mu2 + mu, a2 = mu3 - mu2, a3 = -2 * mu3 + 3 * mu2;
  return a0 * y1 + a1 * m0 + a2 * m1 + a3 * y2;
}

Vec3 RotateVector2D(Vec3 point, Vec3 origin, float degrees) {
  Vec3 turned = Turn({point.x - origin.x, point.y - origin.y, point.z - origin.z}, degrees * RadiansPerDegree);
  return {origin.x + turned.x, origin.y + turned.y, origin.z + turned.z};
}

// The detour through degrees looks idle but affects the rounding, so it must stay.
Vec3 ZRotate(Vec3 vector, float radians) { return Turn(vector, (radians * DegreesPerRadian) * RadiansPerDegree); }

Rect ToRect(const Bounds& bounds) {
  return {bounds.center.x - bounds.extents.x, bounds.center.y - bounds.extents.y, 2 * bounds.extents.x,
          2 * bounds.extents.y};
}

Vec2 ToVector2(std::span<const float> list) { return {At(list, 0), At(list, 1)}; }

Vec2 Normalize(Vec2 way) { return way.Length() > 1e-5f ? way.Normalized() : Vec2(); }

bool IsNegativeInfinity(Vec2 vector) {
  constexpr float never = -std::numeric_limits<float>::infinity();
  return vector.x == never && vector.y == never;
}

float MapRangeClamped(float value, float from1, float to1, float from2, float to2) {
  // from1 and to1 must differ, as their distance divides. 15 from 0..10 to 0..1 gives 1.5.
  return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}

// Takes a fraction, not a value of the range: 0.25 between 10 and 20 gives 12.5.
float MapRangeClamped01(float value, float from, float to) { return from + (to - from) * Clamp01(value); }

float ToReverse01(float value) { return 1 - value; }

float ToFitted(float value, int digit) {
  static constexpr std::array digits{1.f, 0.1f, 0.01f, 0.001f, 0.0001f, 0.00001f, 0.000001f};
  float e = At(digits, digit);
  // With digit 2, 0.008 becomes 0 and 0.995 becomes 1, while 0.5 stays. Values outside 0..1 end at
  // the nearer limit.
  return value <= e ? 0 : value >= 1 - e ? 1 : value;
}

// Runs from 0 to 1 but first dips below 0, with the default overshoot until t is about 0.63.
float EaseInBack(float t, float overshoot) { return (overshoot + 1) * t * t * t - overshoot * t * t; }

// EaseInBack mirrored, so it passes 1 and then comes back to it.
float EaseOutBack(float t, float overshoot) {
  float u = t - 1;
  return 1 + (overshoot + 1) * u * u * u + overshoot * u * u;
}

Vec2 Parabola(Vec2 start, Vec2 end, float height, float t) {
  Vec2 straight = Lerp(start, end, Clamp01(t));
  // Only the straight part is clamped. At t = 1.25 x stays at the end while y is 1.25 * height
  // below it.
  return {straight.x, straight.y + (4 * height * t - 4 * height * t * t)};
}

float ScalarCubicInterpolate(float y0, float y1, float y2, float y3, float mu) {
  // The slope at y1 is (y2 - y0) / 2 and at y2 (y3 - y1) / 2, so adjoining segments meet without a
  // kink.
  float a0 = -0.5f * y0 + 1.5f * y1 - 1.5f * y2 + 0.5f * y3;
  float a1 = y0 - 2.5f * y1 + 2 * y2 - 0.5f * y3;
  float a2 = -0.5f * y0 + 0.5f * y2;
  return a0 * (mu * mu * mu) + a1 * (mu * mu) + a2 * mu + y1;
}

Vec2 Vector2CubicInterpolate(Vec2 y0, Vec2 y1, Vec2 y2, Vec2 y3, float mu) {
  return {ScalarCubicInterpolate(y0.x, y1.x, y2.x, y3.x, mu), ScalarCubicInterpolate(y0.y, y1.y, y2.y, y3.y, mu)};
}

Vec3 Vector3CubicInterpolate(Vec3 y0, Vec3 y1, Vec3 y2, Vec3 y3, float mu) {
  return {ScalarCubicInterpolate(y0.x, y1.x, y2.x, y3.x, mu), ScalarCubicInterpolate(y0.y, y1.y, y2.y, y3.y, mu),
          ScalarCubicInterpolate(y0.z, y1.z, y2.z, y3.z, mu)};
}

Vec3 HermiteInterpolate(Vec3 y0, Vec3 y1, Vec3 y2, Vec3 y3, float mu, float tension, float bias) {
  return {Hermite(y0.x, y1.x, y2.x, y3.x, mu, tension, bias), Hermite(y0.y, y1.y, y2.y, y3.y, mu, tension, bias),
          Hermite(y0.z, y1.z, y2.z, y3.z, mu, tension, bias)};
}

uint32_t ReverseBytes(uint32_t value) {
  // 0x11223344 becomes 0x44332211; a second call restores it.
  return value << 24 | (value & 0xFF00) << 8 | (value >> 8 & 0xFF00) | value >> 24;
}

}  // namespace Utility
