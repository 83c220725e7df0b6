/*
 * Small value types for points, rectangles and affine maps, all in floats. A Matrix carries points
 * and directions from one space into another: its product chains two maps, and its inverse leads
 * back. A Rect keeps a corner and a size, so its far edges are sums, and its tests expect sizes
 * that are not negative.
 */
#pragma once
// Plane geometry: x to the right, y up, angles in degrees counter-clockwise.
#include <algorithm>
#include <cmath>
#include <numbers>

struct Vec2 {
  float x = 0, y = 0;

  constexpr Vec2 operator+(Vec2 v) const { return {x + v.x, y + v.y}; }
  constexpr Vec2 operator-(Vec2 v) const { return {x - v.x, y - v.y}; }
  // Component by component, as for a scale or a size; Dot is the scalar product.
  constexpr Vec2 operator*(Vec2 v) const { return {x * v.x, y * v.y}; }
  constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
  constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2& operator+=(Vec2 v) { return *this = *this + v; }
  constexpr Vec2& operator-=(Vec2 v) { return *this = *this - v; }
  constexpr Vec2& operator*=(float f) { return *this = *this * f; }
  constexpr bool operator==(const Vec2&) const = default;

  float Length() const { return std::sqrt(x * x + y * y); }
  // Spares the root where lengths are only compared, or where the square itself is needed.
  constexpr float LengthSquared() const { return x * x + y * y; }
  // Length 1, or zero for a zero vector.
  Vec2 Normalized() const {
    float length = Length();
    return length > 0 ? *this / length : Vec2{};
  }
};

constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
// Positive when b lies counter-clockwise of a, 0 when they are parallel: (1, 0) and (0, 1) give 1,
// the other way round -1.
constexpr float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }

constexpr float ToRadians(float degrees) { return degrees * (std::numbers::pi_v<float> / 180); }
constexpr float ToDegrees(float radians) { return radians * (180 / std::numbers::pi_v<float>); }

template <class T>
constexpr T Lerp(T a, T b, float t) {
  // t is not clamped, so it also extrapolates: from 10 to 20 at 1.5 gives 25.
  return a + (b - a) * t;
}
constexpr float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }

struct Vec3 {
  float x = 0, y = 0, z = 0;
  constexpr bool operator==(const Vec3&) const = default;
  constexpr operator Vec2() const { return {x, y}; }
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;  // x, y = the lower left corner

  constexpr bool operator==(const Rect&) const = default;
  constexpr Vec2 Min() const { return {x, y}; }
  constexpr Vec2 Max() const { return {x + width, y + height}; }
  constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  constexpr Vec2 Size() const { return {width, height}; }
  constexpr float Area() const { return width * height; }
  // The point at these fractions of the width and the height.
  constexpr Vec2 At(Vec2 fraction) const { return {x + width * fraction.x, y + height * fraction.y}; }
  // The left and lower edges belong to it, the right and upper ones do not, so a point on the
  // border of two neighbours lies in just one.
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
  constexpr bool Overlaps(const Rect& r) const {
    // Strict on all sides: rectangles that only share an edge do not overlap.
    return x < r.x + r.width && r.x < x + width && y < r.y + r.height && r.y < y + height;
  }
  // Without width or height where they do not meet.
  constexpr Rect CommonPart(const Rect& r) const {
    const Vec2 min{std::max(x, r.x), std::max(y, r.y)};
    // From 0 to 10 and from 15 to 20, min.x is 15 and the width 10 - 15 = -5, which becomes 0.
    return {min.x, min.y, std::max(std::min(x + width, r.x + r.width) - min.x, 0.0f),
            std::max(std::min(y + height, r.y + r.height) - min.y, 0.0f)};
  }
  // Expects ordered corners; swapped ones give negative sizes.
  static constexpr Rect Between(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
};

// An affine map of the plane: (x, y) goes to x * right + y * up + origin.
struct Matrix {
  Vec2 right{1, 0}, up{0, 1}, origin{};

  constexpr bool operator==(const Matrix&) const = default;
  constexpr Vec2 operator*(Vec2 p) const { return right * p.x + up * p.y + origin; }
  // Leaves out the origin, because a direction has no place, only a length and a heading.
  constexpr Vec2 Direction(Vec2 d) const { return right * d.x + up * d.y; }
  constexpr Matrix operator*(const Matrix& inner) const {
    // `inner` is applied first. Its axes are directions, but its origin is a point and so goes
    // through the whole map.
    return {Direction(inner.right), Direction(inner.up), *this * inner.origin};
  }
  // The factor by which areas grow; negative when the map mirrors.
  constexpr float Determinant() const { return Cross(right, up); }
  // A map that flattens the plane has no inverse; then everything goes to the origin.
  constexpr Matrix Inverse() const {
    float d = Determinant();
    if (d == 0) return {{0, 0}, {0, 0}, {0, 0}};
    Matrix inverse{{up.y / d, -right.y / d}, {-up.x / d, right.x / d}, {}};
    // Needs the inverse axes already set. With axes (2, 0) and (0, 4) and origin (6, 8) they are
    // (0.5, 0) and (0, 0.25), and the origin becomes (-3, -2).
    inverse.origin = -inverse.Direction(origin);
    return inverse;
  }
  static Matrix Placed(Vec2 position, float degrees = 0, Vec2 scale = {1, 1}) {
    // Without a turn the axes stay exact, free of rounding from sine and cosine.
    if (degrees == 0) return {{scale.x, 0}, {0, scale.y}, position};
    float c = std::cos(ToRadians(degrees)), s = std::sin(ToRadians(degrees));
    // Scales first, then turns, then moves: 90 degrees with scale (2, 1) sends (1, 0) to about (0,
    // 2) from the position.
    return {{c * scale.x, s * scale.x}, {-s * scale.y, c * scale.y}, position};
  }
};
