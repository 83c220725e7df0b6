/*
 * Lays a grid of squares over a map, marks those too near to a wall and searches it for ways. The
 * constructor does all the marking, after which the grid stays as it is; Find spreads through it
 * from the goal to the start and then keeps only the corners that a walk in straight lines needs.
 * SquareAt and MiddleOf translate between points and squares.
 */
#include "server/edge/residents/Ways.h"

#include <algorithm>
#include <cmath>
#include <deque>

constexpr float side = 0.5f, clearance = 0.45f;  // of a square, and of feet
constexpr Vec2 around[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}};

Ways::Ways(const Place& place)
    : origin(place.bounds.Min()),
      columns(std::max(int(place.bounds.width / side), 1)),
      rows(std::max(int(place.bounds.height / side), 1)),
      isSolid(size_t(columns) * size_t(rows)) {
  for (const std::vector<Vec2>& wall : place.walls) Mark(wall);
}

void Ways::Mark(const std::vector<Vec2>& wall) {
  if (wall.empty()) return;
  const auto [left, right] = std::ranges::minmax(wall, {}, &Vec2::x);
  const auto [lowest, highest] = std::ranges::minmax(wall, {}, &Vec2::y);
  // Wider by one square than the clearance, so that the steps below don't miss squares at the rim.
  const Vec2 reach{clearance + side, clearance + side};
  const Vec2 min = Vec2{left.x, lowest.y} - reach, max = Vec2{right.x, highest.y} + reach;
  for (float y = min.y; y <= max.y; y += side) {
    for (float x = min.x; x <= max.x; x += side) {
      const int square = SquareAt({x, y});
      if (square == none || isSolid[size_t(square)]) continue;
      const Vec2 middle = MiddleOf(square);
      auto isHit = [&](Vec2 way) { return Covers(wall, middle + way.Normalized() * clearance); };
      isSolid[size_t(square)] = Covers(wall, middle) || std::ranges::any_of(around, isHit);
    }
  }
}

bool Ways::IsFree(Vec2 point) const {
  const int square = SquareAt(point);
  return square != none && !isSolid[size_t(square)];
}

// From the goal outwards, so that each square knows the next one on the way there. Then corners are cut.
std::vector<Vec2> Ways::Find(Vec2 from, Vec2 to) const {
  const int start = SquareAt(from), goal = SquareAt(to);
  if (start == none || !IsFree(to)) return {};
  std::vector<int> next(isSolid.size(), none);
  next[size_t(goal)] = goal;
  for (std::deque<int> open{goal}; !open.empty() && next[size_t(start)] == none; open.pop_front()) {
    for (Vec2 way : around) {
      const int square = SquareAt(MiddleOf(open.front()) + way * side);
      if (square == none || next[size_t(square)] != none) continue;
      // The start may be solid, so that whoever stands too near a wall still gets away; the goal
      // may not.
      if (isSolid[size_t(square)] && square != start) continue;
      next[size_t(square)] = open.front();
      open.push_back(square);
    }
  }
  if (next[size_t(start)] == none) return {};
  std::vector<Vec2> corners;
  Vec2 last = from;
  for (int square = start; square != goal; square = next[size_t(square)]) {
    const int ahead = next[size_t(square)];
    // A square is left out as long as the one after it can be reached straight from the last
    // corner.
    if (IsStraight(last, MiddleOf(ahead))) continue;
    corners.push_back(last = MiddleOf(square));
  }
  corners.push_back(to);
  return corners;
}

bool Ways::IsStraight(Vec2 from, Vec2 to) const {
  const float length = Distance(from, to);
  // Tests a point every 0.25, from 0.5 on: the start itself, which may be solid, isn't tested.
  for (float way = side; way < length; way += side / 2) {
    if (!IsFree(from + (to - from) * (way / length))) return false;
  }
  return true;
}

int Ways::SquareAt(Vec2 point) const {
  const Vec2 at = (point - origin) / side;
  // Checked before the casts, which would turn -0.3 into 0. With 20 columns, a point 1.2 to the
  // right of the origin and 0.7 up gives 2.4 and 1.4, so square 22.
  const bool isInside = Rect{0, 0, float(columns), float(rows)}.Contains(at);
  return isInside ? int(at.y) * columns + int(at.x) : none;
}

Vec2 Ways::MiddleOf(int square) const {
  return origin + Vec2{float(square % columns) + 0.5f, float(square / columns) + 0.5f} * side;
}
