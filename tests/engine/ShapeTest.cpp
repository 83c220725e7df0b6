/*
 * Tests touching, sweeping and separating of shapes: hulls, which are circles, capsules, boxes and
 * polygons, and sectors of a ring. A table of pairs holds places just within and just out of
 * reach; one test checks them from several views, another sends the same pairs at each other and
 * compares the result with a slow search. The last tests check the shortest way out against values
 * worked out by hand, and how polygons are made from points. The table copies the shapes defined
 * above it, so it has to stay below them.
 */
#include "engine/physics/Shape.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// A box is given by its full size around its centre, so this one reaches from -0.5 to 0.5 on both
// axes.
const Hull unitBox = Hull::Box({1, 1}), triangle = Hull::Polygon(std::array<Vec2, 3>{{{0, 0}, {4, 0}, {0, 4}}});
const Shape diamond = Placed(unitBox, Matrix::Placed({}, 45, {2, 2}));  // corners at 1.414 on the axes
// Inner radius, outer radius, first angle and extent, in degrees against the clock. The wide fan
// covers 45 to 315 and leaves its mouth open to the right.
const Sector fan(1, 3, 0, 90), wideFan(0, 2, 45, 270), ring(2, 3, 0, 360);

// `b` moved to these places, just within reach of `a` and just out of it.
struct Pair {
  const char* name;
  Shape a, b;
  // Most are easily recomputed: circles of radius 1 and 0.5 touch up to a distance of 1.5, and
  // {1.06, 1.06} is 1.499 away while {1.07, 1.07} is 1.513. For shapes with a gap inside, the
  // place apart can be the one nearer to the middle.
  Vec2 touching, apart;
};

const Hull disc = Hull::Circle(1), ball = Hull::Circle(0.5f);
const Hull lying = Hull::Capsule({-2, 0}, {2, 0}, 0.1f), standing = Hull::Capsule({0, -2}, {0, 2}, 0.1f);
// Scaled to zero height and to zero size: a line and a single point, which still have to touch
// what they lie on.
const Shape flat = Placed(unitBox, Matrix::Placed({}, 0, {1, 0})), nothing = Placed(unitBox, Matrix::Placed({}, 0, {}));

const Pair pairs[] = {
    {"circles", disc, ball, {1.06f, 1.06f}, {1.07f, 1.07f}},
    {"circle, capsule", disc, lying, {1, 1.09f}, {1, 1.11f}},
    {"circle, end of a capsule", disc, lying, {2.77f, 0.77f}, {2.78f, 0.78f}},
    {"circle, box", disc, unitBox, {0.4f, 1.49f}, {0.4f, 1.51f}},
    {"circle, corner of a box", disc, unitBox, {1.2f, 1.2f}, {1.21f, 1.21f}},
    {"circle, turned box", disc, diamond, {0, 2.41f}, {0, 2.42f}},
    {"circle, polygon", disc, triangle, {-2.7f, -2.7f}, {-2.71f, -2.71f}},
    {"circle in a polygon", ball, triangle, {-1, -1}, {0.4f, 0.4f}},
    {"crossed capsules", lying, standing, {1.9f, 1.9f}, {2.15f, 2.15f}},
    {"parallel capsules", lying, lying, {1, 0.19f}, {1, 0.21f}},
    {"capsules in a row", lying, lying, {4.19f, 0}, {4.21f, 0}},
    {"capsule, turned box", lying, diamond, {1, 1.51f}, {1, 1.52f}},
    {"capsule, polygon", standing, triangle, {0.09f, 1}, {0.11f, 1}},
    {"boxes", unitBox, unitBox, {0.99f, -0.99f}, {1.01f, -0.5f}},
    {"box, turned box", unitBox, diamond, {1.2f, 1.2f}, {1.21f, 1.21f}},
    {"box, polygon", unitBox, triangle, {-2.49f, -2.49f}, {-2.51f, -2.51f}},
    {"polygons", triangle, triangle, {1.99f, 1.99f}, {4.01f, 0}},
    {"box without height", unitBox, flat, {0.99f, 0.49f}, {1.01f, 0}},
    {"box without size", unitBox, nothing, {0.49f, 0}, {0.51f, 0}},
    {"fan, circle outside", fan, ball, {2.47f, 2.47f}, {2.48f, 2.48f}},
    {"fan, circle in its gap", fan, ball, {0.36f, 0.36f}, {0.35f, 0.35f}},
    {"fan, circle below its edge", fan, ball, {2, -0.49f}, {2, -0.51f}},
    {"fan, circle at its corner", fan, ball, {3.35f, -0.35f}, {3.36f, -0.36f}},
    {"fan, box", fan, unitBox, {2.62f, 2.62f}, {2.63f, 2.63f}},
    {"fan, capsule", fan, lying, {2, -0.09f}, {2, -0.11f}},
    {"fan, polygon around it", fan, Hull::Box({20, 20}), {9, 9}, {12.2f, 12.2f}},
    {"wide fan, circle in its mouth", wideFan, ball, {0.7f, 0}, {0.72f, 0}},
    {"ring, circle within", ring, ball, {1.51f, 0}, {1.49f, 0}},
    {"ring, box within", ring, unitBox, {1, 1}, {0.9f, 0.9f}},
    {"closed fan, circle behind", Sector(0, 3, 90, 0), ball, {0.49f, 1}, {0, -0.51f}},
    {"half disc, circle", Sector(0, 3, 0, 180), ball, {0, 2}, {0, -0.51f}},
    {"fans, arc to arc", fan, Sector(0, 1, 180, 90), {2.82f, 2.82f}, {2.83f, 2.83f}},
    {"fans, edge to edge", fan, Sector(0, 1, 180, 180), {2, 0.01f}, {2, -0.01f}},
    {"ring, disc within", ring, Sector(0, 1, 0, 360), {1.01f, 0}, {0.99f, 0}},
    {"rings, one within", ring, Sector(0.5f, 1, 0, 360), {0, 1.01f}, {0, 0.99f}},
};

}  // namespace

TEST(Shape, TouchesWhatIsWithinReach) {
  for (const Pair& pair : pairs) {
    for (float degrees : {0.f, 30.f, 135.f, 290.f}) {  // the same picture, turned and elsewhere
      // The mirrored view flips x and with it the order of corners and the direction of angles, so
      // code that relies on either is tested too.
      Matrix view = Matrix::Placed({-7, 30}, degrees), mirrored = view * Matrix::Placed({}, 0, {-1, 1});
      for (const Matrix& at : {view, mirrored}) {
        Shape a = Placed(pair.a, at);
        // The place is applied before the view, so the pair keeps its arrangement however it is
        // turned, moved or mirrored.
        Shape near = Placed(pair.b, at * Matrix::Placed(pair.touching));
        Shape far = Placed(pair.b, at * Matrix::Placed(pair.apart));
        EXPECT_TRUE(AreTouching(a, near) && AreTouching(near, a)) << pair.name << " at " << degrees;
        EXPECT_FALSE(AreTouching(a, far) || AreTouching(far, a)) << pair.name << " at " << degrees;
      }
    }
  }
}

// A shape on its way touches first where a slow search finds it.
TEST(Shape, MeetsWhatIsOnItsWay) {
  // A fixed seed, so that a failing round comes up again in the next run.
  std::mt19937 random(1);
  auto number = [&](float from, float to) { return std::uniform_real_distribution(from, to)(random); };
  int met = 0;
  for (int round = 0; round < 1500; ++round) {
    const Pair& pair = pairs[round % std::size(pairs)];
    // Two sectors are left out, so this test says nothing about sweeping one against another.
    if (std::holds_alternative<Sector>(pair.a) && std::holds_alternative<Sector>(pair.b)) continue;
    Shape a = pair.a, b = Placed(pair.b, Matrix::Placed({number(-6, 6), number(-6, 6)}, number(0, 360)));
    float angle = number(0, 6.28f), length = number(0, 12);
    Vec2 direction{std::cos(angle), std::sin(angle)};
    float found = DistanceUntilTouch(a, direction, length, b), searched = NeverTouches;
    // The search tries places 0.03 apart and keeps the first that touches, so a very short contact
    // can slip between two of them.
    constexpr float step = 0.03f;
    for (float way = 0; way <= length && searched == NeverTouches; way += step) {
      if (AreTouching(Placed(a, Matrix::Placed(direction * way)), b)) searched = way;
    }
    if (searched != NeverTouches) {
      ++met;
      // The true contact lies at most one step before the place found, so the middle of that step
      // is compared with a tolerance of half a step and a little more. When both touch from the
      // start, 0 is compared with -0.015, which is within 0.02.
      ASSERT_NEAR(found, searched - step / 2, step / 2 + 5e-3f) << pair.name << " in round " << round;
    } else if (found != NeverTouches) {  // only grazed between two places of the search
      // A little further on, since exactly at the distance found rounding could decide either way.
      ASSERT_TRUE(AreTouching(Placed(a, Matrix::Placed(direction * (found + 1e-3f))), b))
          << pair.name << " in round " << round;
    }
  }
  // Without enough hits the comparison above would hardly run and the test would pass while
  // proving little.
  EXPECT_GT(met, 250);
}

TEST(Shape, TellsTheShortestWayOut) {
  struct Case {
    Hull a, b;
    float distance;
    // The normal points from b to a, and the point lies on the surface of b. A negative distance
    // is the depth of an overlap: the circle at height 1.2 reaches down to 0.2, which is 0.3 below
    // the top of the box at 0.5.
    Vec2 normal, point;
  } cases[] = {
      {Hull::Circle(1, {3, 0}), Hull::Circle(1), 1, {1, 0}, {1, 0}},
      {Hull::Circle(1, {0, 1.2f}), unitBox, -0.3f, {0, 1}, {0, 0.5f}},
      {Hull::Circle(0.1f, {0.3f, 0.1f}), unitBox, -0.3f, {1, 0}, {0.5f, 0.1f}},  // its middle is inside
      {Hull::Box({2, 2}, {1.2f, 1.4f}), unitBox, -0.1f, {0, 1}, {0.35f, 0.5f}},
      {Hull::Capsule({-1, -3}, {-1, 3}, 0.25f), unitBox, 0.25f, {-1, 0}, {-0.5f, 0}},
      {unitBox, Hull::Capsule({0, 2}, {2, 2}, 1), 0.5f, {0, -1}, {0.25f, 1}},
  };
  for (const Case& one : cases) {
    Separation gap = SeparationOf(one.a, one.b);
    Vec2 point = TouchingPoint(one.a, one.b, gap.normal);
    EXPECT_NEAR(gap.distance, one.distance, 1e-5);
    EXPECT_LT(Distance(gap.normal, one.normal), 1e-4);
    EXPECT_LT(Distance(point, one.point), 1e-4) << point.x << " " << point.y;
  }
}

TEST(Shape, PolygonsAreTheHullOfTheirPoints) {
  // Unordered, with one point inside, one on an edge and one twice; only the four corners may
  // remain.
  std::vector<Vec2> points{{0, 0}, {2, 2}, {1, 1}, {2, 0}, {0, 2}, {1, 0}, {0, 0}};
  Hull square = Hull::Polygon(points);
  EXPECT_EQ(square.count, 4);
  // A circle of radius 0 is a point, here just inside the corner at {2, 2}.
  EXPECT_TRUE(AreTouching(square, Hull::Circle(0, {1.9f, 1.9f})));
  points.clear();
  EXPECT_ANY_THROW(Hull::Polygon(points));
  // Steps of 0.7 end at 5.6, before a full turn of 6.28, so all nine points are true corners and
  // none can be dropped to make the polygon fit.
  for (int i = 0; i < 9; ++i) points.push_back({std::cos(i * 0.7f), std::sin(i * 0.7f)});
  EXPECT_ANY_THROW(Hull::Polygon(points));
}
