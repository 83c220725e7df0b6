/*
 * Tells whether, where and after what distance two shapes touch, for hulls (corners with a radius
 * around them) and for sectors of a ring. Two hulls become one Difference, and the questions are
 * put to it about the origin; sectors are tested by sending grown points along straight ways.
 * DistanceUntilTouch picks an Until by the two types: 0 means that they touch at the start,
 * NeverTouches that they do not within the length. Hulls run counterclockwise, as sectors do from
 * start to end, and whatever builds or mirrors a shape has to keep that.
 */
#include "engine/physics/Shape.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

namespace {

constexpr float Infinity = std::numeric_limits<float>::infinity();
constexpr Vec2 Left(Vec2 v) { return {-v.y, v.x}; }
Vec2 Direction(float degrees) { return {std::cos(ToRadians(degrees)), std::sin(ToRadians(degrees))}; }

// Two hulls touch when this one, the hull of all differences between their corners, holds the origin. Every question
// about two hulls is thereby one about a point: its distance, or its way until it gets there.
struct Difference {
  std::array<Vec2, 2 * Hull::MaxCorners> corners;
  int count = 0;
  float radius;

  Difference(const Hull& a, const Hull& b) : radius(a.radius + b.radius) {
    if (a.count == 1) {
      for (; count < b.count; ++count) corners[count] = b.corners[count] - a.corners[0];
      return;
    }
    // Both outlines are walked from their lowest corner on, always along the edge that has turned less.
    auto below = [](Vec2 p, Vec2 q) { return p.y < q.y || (p.y == q.y && p.x < q.x); };
    // The corners of a enter with a minus, so its highest one is the lowest here.
    int i = int(std::max_element(a.corners.begin(), a.corners.begin() + a.count, below) - a.corners.begin());
    int j = int(std::min_element(b.corners.begin(), b.corners.begin() + b.count, below) - b.corners.begin());
    for (int endI = i + a.count, endJ = j + b.count; i < endI || j < endJ;) {
      Vec2 p = a.corners[i % a.count], q = b.corners[j % b.count];
      corners[count++] = q - p;
      // Compares the directions of the two edges: above 0 the edge of a comes first, and at
      // exactly 0 both are taken as one. Boxes of 2 by 2 and 4 by 4 thus give one of 6 by 6 with
      // four corners instead of eight.
      float turn = Cross(p - a.corners[(i + 1) % a.count], b.corners[(j + 1) % b.count] - q);
      bool both = i < endI && j < endJ;
      if (both ? turn >= 0 : i < endI) {
        ++i;
        if (both && turn == 0) ++j;
      } else {
        ++j;
      }
    }
  }
  Vec2 Next(int i) const { return corners[i + 1 == count ? 0 : i + 1]; }
};

Vec2 ClosestToOrigin(Vec2 p, Vec2 q) {
  Vec2 along = q - p;
  float squared = along.LengthSquared();
  return squared > 0 ? p + along * Clamp01(-Dot(p, along) / squared) : p;
}

// Inside, the edge with the least depth tells the shortest way out: in an area from (-3, -2) to
// (1, 4) the right edge is 1 away, so the result is -1 less the radius, with the normal (1, 0).
// Outside, the nearest point of the outline counts. An origin on the outline has no direction to
// it, so an edge gives the normal, or (0, 1) stands in for a single point.
Separation SeparationFromOrigin(const Difference& area) {
  float deepest = -Infinity, shallowest = Infinity, nearest = Infinity;
  Vec2 way{0, 1}, closest;
  for (int i = 0; i < area.count; ++i) {
    Vec2 p = area.corners[i], q = area.Next(i), near = ClosestToOrigin(p, q);
    if (float squared = near.LengthSquared(); squared < nearest) nearest = squared, closest = near;
    Vec2 outwards = -Left(q - p).Normalized();
    float outside = -Dot(outwards, p);
    if (outside > deepest && outwards != Vec2{}) deepest = outside, way = outwards;
    shallowest = std::min(shallowest, outside);
  }
  bool inside = deepest <= 0 && shallowest < 0;  // a flat area has no inside
  if (inside) return {deepest - area.radius, way};
  float distance = std::sqrt(nearest);
  return {distance - area.radius, distance > 0 ? -closest / distance : way};
}

// The following tell how far a point that starts at the origin gets until it is within `radius` of something.

float UntilPoint(Vec2 point, float radius, Vec2 direction) {
  // With radius 5, direction (1, 0) and the point (10, 3) the way passes 3 aside, half is 25 - 9 =
  // 16, and the touch comes at 10 - 4 = 6. A point behind gives NeverTouches, as does one already
  // within the radius, which UntilSegment has answered before.
  float aside = Cross(direction, point), half = radius * radius - aside * aside;
  if (half < 0) return NeverTouches;
  float distance = Dot(direction, point) - std::sqrt(half);
  return distance > 0 ? distance : NeverTouches;
}

float UntilSegment(Vec2 p, Vec2 q, float radius, Vec2 direction) {
  if (ClosestToOrigin(p, q).LengthSquared() <= radius * radius) return 0;
  float first = std::min(UntilPoint(p, radius, direction), UntilPoint(q, radius, direction));
  Vec2 along = q - p, facing = Left(along).Normalized();
  if (Dot(facing, p) > 0) facing = -facing;
  float approach = -Dot(facing, direction), distance = (-Dot(facing, p) - radius) / approach;
  // Moving parallel to the segment makes approach 0 and distance infinite or no number; such a way
  // can only touch the ends.
  if (!(approach > 0 && distance >= 0)) return first;
  float place = Dot(direction * distance - p, along), length = along.LengthSquared();
  constexpr float seam = 1e-5f;  // nothing slips through where two edges meet
  return place >= -seam * length && place <= (1 + seam) * length ? std::min(first, distance) : first;
}

float Until(const Hull& a, Vec2 direction, float length, const Hull& b) {
  Difference area(a, b);
  // The loop below sees only the outline, so an origin inside has to be found first.
  if (SeparationFromOrigin(area).distance <= 0) return 0;
  float first = NeverTouches;
  if (length > 0) {
    for (int i = 0; i < area.count; ++i) {
      first = std::min(first, UntilSegment(area.corners[i], area.Next(i), area.radius, direction));
    }
  }
  return first <= length ? first : NeverTouches;
}

bool Holds(const Sector& sector, Vec2 p, float radius) {  // p from the centre; its straight edges are not grown
  float distance = p.Length();
  if (distance > sector.outer + radius || distance < sector.inner - radius) return false;
  // A wide sector is tested by its gap, from end to start. A full ring has none: its edges are the
  // same, and the two products are never positive together.
  if (sector.wide) return !(Cross(sector.end, p) > 0 && Cross(p, sector.start) > 0);
  bool ahead = Dot(p, sector.start + sector.end) >= -1e-3f * distance;  // both edges point the same way if it is closed
  return Cross(sector.start, p) >= 0 && Cross(p, sector.end) >= 0 && ahead;
}

float UntilSector(Vec2 from, float radius, Vec2 direction, float length, const Sector& sector) {
  Vec2 p = from - sector.center;
  float first = NeverTouches;
  for (Vec2 edge : {sector.start, sector.end}) {
    first = std::min(first, UntilSegment(edge * sector.inner - p, edge * sector.outer - p, radius, direction));
  }
  // Where the way crosses a circle or a straight edge it may get in or out: between two such places it does not.
  std::array<float, 8> stops{0, length};
  int count = 2;
  auto stop = [&](float distance) {
    if (distance > 0 && distance < length) stops[count++] = distance;
  };
  float aside = Cross(direction, p), middle = -Dot(direction, p);
  for (float reach : {sector.outer + radius, sector.inner - radius}) {
    if (reach <= std::abs(aside)) continue;
    float half = std::sqrt(reach * reach - aside * aside);
    stop(middle - half);
    stop(middle + half);
  }
  // A way parallel to the edge gives infinity or no number, and stop drops both.
  for (Vec2 edge : {sector.start, sector.end}) stop(-Cross(edge, p) / Cross(edge, direction));
  std::sort(stops.begin(), stops.begin() + count);
  // The middle of a stretch speaks for all of it. For a full ring from 3 to 5, with the start 10
  // to the left of its centre and the way to the right, the stops are 0, 5, 7, 13 and 15. At 2.5
  // the point is outside, at 6 it is 4 from the centre and held, so the answer is 5.
  for (int i = 0; i + 1 < count && stops[i] < first; ++i) {
    if (Holds(sector, p + direction * ((stops[i] + stops[i + 1]) / 2), radius)) first = stops[i];
  }
  return first <= length ? first : NeverTouches;
}

// Whether the area that `a` passes over touches `b`.
bool PassesOver(const Hull& a, Vec2 direction, float length, const Sector& b) {
  // That area ends at the ways of the corners of `a` and at its outline here and there ...
  for (int i = 0; i < a.count; ++i) {
    Vec2 p = a.corners[i], edge = a.corners[(i + 1) % a.count] - p, along = edge.Normalized();
    if (UntilSector(p, a.radius, direction, length, b) != NeverTouches) return true;
    for (Vec2 from : {p, p + direction * length}) {
      if (UntilSector(from, a.radius, along, edge.Length(), b) != NeverTouches) return true;
    }
  }
  // ... and the whole sector may lie within.
  return Until(Hull::Circle(0, b.center + b.start * b.outer), -direction, length, a) != NeverTouches;
}

// A single corner has an exact answer. Otherwise the way is halved twelve times, which works
// because the area passed over only grows with the length. The result is the end of the stretch
// that was found to touch, at most length / 4096 too far.
float Until(const Hull& a, Vec2 direction, float length, const Sector& b) {
  if (a.count == 1) return UntilSector(a.corners[0], a.radius, direction, length, b);
  if (!PassesOver(a, direction, length, b)) return NeverTouches;
  if (PassesOver(a, direction, 0, b)) return 0;
  float apart = 0, touching = length;
  for (int halving = 0; halving < 12; ++halving) {
    float middle = (apart + touching) / 2;
    (PassesOver(a, direction, middle, b) ? touching : apart) = middle;
  }
  return touching;
}

float Until(const Sector& a, Vec2 direction, float length, const Hull& b) { return Until(b, -direction, length, a); }

bool EdgesTouch(const Sector& a, const Sector& b) {
  return std::ranges::any_of(std::array{a.start, a.end}, [&](Vec2 edge) {
    return UntilSector(a.center + edge * a.inner, 0, edge, a.outer - a.inner, b) != NeverTouches;
  });
}

// The way is not looked at: two sectors are compared as they stand, which gives 0 or NeverTouches.
// If one lies within the other, its edges have told so.
float Until(const Sector& a, Vec2, float, const Sector& b) {
  if (EdgesTouch(a, b) || EdgesTouch(b, a)) return 0;
  // Otherwise they touch only if two of their arcs cross.
  Vec2 between = b.center - a.center;
  float distance = between.Length();
  if (distance == 0) return NeverTouches;
  Vec2 along = between / distance;
  for (float p : {a.inner, a.outer}) {
    for (float q : {b.inner, b.outer}) {
      // Circles of radius 5 with centres 6 apart give middle 3 and half 25 - 9 = 16, so they cross
      // 4 to either side of the line between the centres. A negative half means that they do not
      // cross.
      float middle = (distance * distance + p * p - q * q) / (2 * distance), half = p * p - middle * middle;
      if (half < 0) continue;
      for (float side : {-std::sqrt(half), std::sqrt(half)}) {
        Vec2 crossing = along * middle + Left(along) * side;
        constexpr float rounding = 1e-4f;
        if (Holds(a, crossing, rounding) && Holds(b, crossing - between, rounding)) return 0;
      }
    }
  }
  return NeverTouches;
}

Hull Move(const Hull& hull, const Matrix& at, float scale) {
  Hull moved = hull;
  moved.radius *= scale;
  for (int i = 0; i < hull.count; ++i) moved.corners[i] = at * hull.corners[i];
  // A mirroring matrix turns the outline clockwise, which would point the edge normals inwards.
  if (at.Determinant() < 0) std::reverse(moved.corners.begin(), moved.corners.begin() + moved.count);
  return moved;
}

Sector Move(const Sector& sector, const Matrix& at, float scale) {
  Sector moved = sector;
  moved.center = at * sector.center;
  moved.inner *= scale;
  moved.outer *= scale;
  moved.start = at.Direction(sector.start).Normalized();
  moved.end = at.Direction(sector.end).Normalized();
  if (at.Determinant() < 0) std::swap(moved.start, moved.end);
  return moved;
}

Rect Around(Vec2 min, Vec2 max, float margin) {
  return Rect::Between(min - Vec2{margin, margin}, max + Vec2{margin, margin});
}

// The stretch of the outline that lies furthest in a direction, measured along its tangent.
std::pair<float, float> Front(const Hull& hull, Vec2 direction) {
  float furthest = -Infinity, from = Infinity, to = -Infinity;
  for (int i = 0; i < hull.count; ++i) furthest = std::max(furthest, Dot(hull.corners[i], direction));
  for (int i = 0; i < hull.count; ++i) {
    // Corners almost as far count too, so an edge that is slightly askew still gives its whole
    // stretch.
    if (Dot(hull.corners[i], direction) < furthest - 1e-3f) continue;
    float place = Dot(hull.corners[i], Left(direction));
    from = std::min(from, place), to = std::max(to, place);
  }
  return {from, to};
}

}  // namespace

Hull Hull::Circle(float radius, Vec2 center) { return {{center}, 1, radius}; }
Hull Hull::Capsule(Vec2 from, Vec2 to, float radius) { return {{from, to}, 2, radius}; }
Hull Hull::Box(Vec2 size, Vec2 center) {
  Vec2 half = size / 2, other{half.x, -half.y};
  return {{center - half, center + other, center + half, center - other}, 4, 0};
}

Hull Hull::Polygon(std::span<const Vec2> points) {
  std::vector<Vec2> sorted(points.begin(), points.end()), hull;
  std::ranges::sort(sorted, [](Vec2 p, Vec2 q) { return p.x < q.x || (p.x == q.x && p.y < q.y); });
  auto wrap = [&](auto begin, auto end) {  // one side of the hull, without its last point
    size_t first = hull.size();
    for (auto p = begin; p != end; ++p) {
      while (hull.size() >= first + 2 && Cross(hull.back() - hull[hull.size() - 2], *p - hull.back()) <= 0) {
        hull.pop_back();
      }
      hull.push_back(*p);
    }
    // The last point begins the other side of the hull; a lone point has to stay.
    if (hull.size() > 1) hull.pop_back();
  };
  wrap(sorted.begin(), sorted.end());
  wrap(sorted.rbegin(), sorted.rend());
  if (hull.empty() || hull.size() > MaxCorners) throw std::invalid_argument("a polygon needs 1 to 8 corners");
  Hull result{.count = int(hull.size())};
  std::ranges::copy(hull, result.corners.begin());
  return result;
}

// From 360 degrees on, end is a copy of start, because Holds knows a full ring by their being
// equal. A start at 30 with a sweep of 200 ends at 230 and is wide.
Sector::Sector(float innerRadius, float outerRadius, float startDegrees, float sweepDegrees, Vec2 center)
    : center(center),
      start(Direction(startDegrees)),
      end(sweepDegrees < 360 ? Direction(startDegrees + sweepDegrees) : start),
      inner(innerRadius),
      outer(std::max(innerRadius, outerRadius)),
      wide(sweepDegrees > 180) {}

Shape Placed(const Shape& shape, const Matrix& at) {
  // A radius cannot stretch unevenly, so it takes the larger scale: axes of length 2 and 3 make it
  // three times as large.
  float scale = std::max(at.right.Length(), at.up.Length());
  return std::visit([&](const auto& one) -> Shape { return Move(one, at, scale); }, shape);
}

Shape Shifted(const Shape& shape, Vec2 way) {
  Shape shifted = shape;
  if (auto* sector = std::get_if<Sector>(&shifted)) {
    sector->center += way;
  } else {
    for (Vec2& corner : std::get<Hull>(shifted).corners) corner += way;
  }
  return shifted;
}

Rect BoundsOf(const Shape& shape) {
  if (auto* sector = std::get_if<Sector>(&shape)) return Around(sector->center, sector->center, sector->outer);
  const Hull& hull = std::get<Hull>(shape);
  Vec2 min = hull.corners[0], max = min;
  for (int i = 1; i < hull.count; ++i) {
    min = {std::min(min.x, hull.corners[i].x), std::min(min.y, hull.corners[i].y)};
    max = {std::max(max.x, hull.corners[i].x), std::max(max.y, hull.corners[i].y)};
  }
  return Around(min, max, hull.radius);
}

float DistanceUntilTouch(const Shape& a, Vec2 direction, float length, const Shape& b) {
  return std::visit([&](const auto& one, const auto& other) { return Until(one, direction, length, other); }, a, b);
}

// The normal points from b to a, and the distance is negative if they overlap.
Separation SeparationOf(const Hull& a, const Hull& b) { return SeparationFromOrigin(Difference(a, b)); }

Vec2 TouchingPoint(const Hull& a, const Hull& b, Vec2 normal) {
  // Edge against edge they share a stretch; a corner is a stretch without length.
  auto [fromA, toA] = Front(a, -normal);
  // The tangents of opposite directions run opposite ways, so the stretch of a is negated and its
  // ends swapped. From -3 to 1 it becomes -1 to 3; with b from 2 to 8 they share 2 to 3, and the
  // point lies at 2.5.
  auto [fromB, toB] = Front(b, normal);
  float surface = -Infinity;
  for (int i = 0; i < b.count; ++i) surface = std::max(surface, Dot(b.corners[i], normal));
  return normal * (surface + b.radius) + Left(normal) * ((std::max(-toA, fromB) + std::min(-fromA, toB)) / 2);
}
