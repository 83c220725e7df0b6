#include "world/WayFinder.h"

#include <cfloat>
#include <queue>

#include "engine/physics/Body.h"
#include "world/FieldLayers.h"

namespace {

constexpr float side = 0.5f;  // of a square
// The feet are 0.8 wide. Ways keep a little farther from walls, so that nothing stands between two free squares.
constexpr float feet = 0.4f, clearance = 0.45f;

constexpr Vec2 neighbours[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}};

bool Meets(Vec2 from, Vec2 way, float radius) {
  constexpr uint32_t walls = 1u << int(FieldLayer::Default) | 1u << int(FieldLayer::Wall) |
                             1u << int(FieldLayer::SkillThroughWall) | 1u << int(FieldLayer::PlayerWall);
  return Physics().Cast(from, way.Normalized(), way.Length(), walls, radius).has_value();
}

}  // namespace

WayFinder::WayFinder(Rect bounds)
    : origin(bounds.Min()),
      columns(std::max(int(bounds.width / side), 1)),
      rows(std::max(int(bounds.height / side), 1)),
      ground(size_t(columns) * size_t(rows)) {}

bool WayFinder::IsFree(Vec2 from, Vec2 to) { return !Meets(from, to - from, feet); }

std::optional<Vec2> WayFinder::NextCorner(Vec2 from, Vec2 goal, const Arrival& hasArrived) {
  int square = Search(from, goal, hasArrived);
  if (square == none) return std::nullopt;
  while (before[square] != none && !IsFree(from, MiddleOf(square))) square = before[square];
  return MiddleOf(square);
}

// A*. It sets out from the squares around, since who leans on a wall stands on none that is free.
int WayFinder::Search(Vec2 from, Vec2 goal, const Arrival& hasArrived) {
  struct Lead {
    float estimate, length;
    int square;
    bool operator<(const Lead& other) const { return estimate > other.estimate; }
  };
  std::priority_queue<Lead> leads;
  lengths.assign(ground.size(), FLT_MAX);
  before.assign(ground.size(), none);
  auto lookAround = [&](Vec2 place, float lengthSoFar, int square) {
    for (Vec2 step : neighbours) {
      int next = SquareAt(place + step * side);
      if (next == none) continue;
      float length = lengthSoFar + Distance(place, MiddleOf(next));
      if (length >= lengths[next] || !IsFree(next)) continue;
      lengths[next] = length;
      before[next] = square;
      leads.push({length + Distance(MiddleOf(next), goal), length, next});
    }
  };
  lookAround(from, 0, none);
  while (!leads.empty()) {
    const Lead lead = leads.top();
    leads.pop();
    if (lead.length > lengths[lead.square]) continue;  // a shorter way there was found since
    if (hasArrived(MiddleOf(lead.square))) return lead.square;
    lookAround(MiddleOf(lead.square), lead.length, lead.square);
  }
  return none;
}

int WayFinder::SquareAt(Vec2 place) const {
  Vec2 at = (place - origin) / side;
  bool isInside = Rect{0, 0, float(columns), float(rows)}.Contains(at);
  return isInside ? int(at.y) * columns + int(at.x) : none;
}

Vec2 WayFinder::MiddleOf(int square) const {
  return origin + Vec2{float(square % columns) + 0.5f, float(square / columns) + 0.5f} * side;
}

bool WayFinder::IsFree(int square) {
  Ground& known = ground[square];
  if (known == Ground::Unknown) known = Meets(MiddleOf(square), {}, clearance) ? Ground::Solid : Ground::Free;
  return known == Ground::Free;
}
