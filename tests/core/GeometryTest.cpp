#include "core/Geometry.h"

#include <gtest/gtest.h>

#include <limits>

using namespace Utility;

namespace {
void ExpectNear(Vec3 a, Vec3 b) {
  EXPECT_NEAR(a.x, b.x, 1e-6);
  EXPECT_NEAR(a.y, b.y, 1e-6);
  EXPECT_NEAR(a.z, b.z, 1e-6);
}
}  // namespace

TEST(Geometry, TurnsCounterClockwise) {
  ExpectNear(RotateVector2D({1, 0, 5}, {}, 90), {0, 1, 5});
  ExpectNear(RotateVector2D({1, 0, 5}, {}, -90), {0, -1, 5});
  ExpectNear(RotateVector2D({3, 1, 0}, {2, 1, 0}, 180), {1, 1, 0});
  ExpectNear(ZRotate({1, 0, 0}, std::numbers::pi_v<float> / 2), {0, 1, 0});
}

TEST(Geometry, MapsRanges) {
  EXPECT_FLOAT_EQ(MapRangeClamped(1.5f, 0, 1, 0, 0.5f), 0.75f);  // beyond the end
  EXPECT_FLOAT_EQ(MapRangeClamped(0.25f, 0, 1), 0.25f);
  EXPECT_FLOAT_EQ(MapRangeClamped01(-0.3f, 2, 4), 2);
  EXPECT_FLOAT_EQ(MapRangeClamped01(0.5f, 2, 4), 3);
  EXPECT_FLOAT_EQ(MapRangeClamped01(7, 2, 4), 4);
  EXPECT_EQ(ToFitted(0.009f), 0);
  EXPECT_EQ(ToFitted(0.995f), 1);
  EXPECT_EQ(ToFitted(0.5f), 0.5f);
  EXPECT_EQ(ToFitted(0.009f, 3), 0.009f);
  EXPECT_ANY_THROW(ToFitted(0.5f, 7));
}

TEST(Geometry, EasesAndArcs) {
  EXPECT_FLOAT_EQ(EaseInBack(0), 0);
  EXPECT_NEAR(EaseInBack(0.5f), -0.0877f, 1e-4);
  EXPECT_NEAR(EaseInBack(1), 1, 1e-6);
  EXPECT_NEAR(EaseOutBack(0), 0, 1e-6);
  EXPECT_GT(EaseOutBack(0.8f), 1);
  EXPECT_EQ(Parabola({0, 0}, {4, 0}, 2, 0.5f), (Vec2{2, 2}));
  EXPECT_EQ(Parabola({0, 0}, {4, 0}, 2, 1.5f), (Vec2{4, -6}));
}

TEST(Geometry, CurvesPassThroughTheirMiddleValues) {
  EXPECT_FLOAT_EQ(ScalarCubicInterpolate(7, 1, 2, -3, 0), 1);
  EXPECT_FLOAT_EQ(ScalarCubicInterpolate(7, 1, 2, -3, 1), 2);
  // Without tension and bias both curves have the same tangents.
  ExpectNear(HermiteInterpolate({7, 0, 1}, {1, 1, 1}, {2, 4, 1}, {-3, 9, 1}, 0.3f, 0, 0),
             Vector3CubicInterpolate({7, 0, 1}, {1, 1, 1}, {2, 4, 1}, {-3, 9, 1}, 0.3f));
}

TEST(Geometry, ReadsOtherForms) {
  constexpr float never = -std::numeric_limits<float>::infinity();
  EXPECT_TRUE(IsNegativeInfinity({never, never}));
  EXPECT_FALSE(IsNegativeInfinity({never, 0}));
  EXPECT_EQ(ToRect({{1, 2, 0}, {3, 1, 9}}), (Rect{-2, 1, 6, 2}));
  EXPECT_ANY_THROW(ToVector2(std::array{1.f}));
  EXPECT_EQ(ReverseBytes(0x01020304), 0x04030201u);
}
