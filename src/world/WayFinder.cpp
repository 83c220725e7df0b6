#include "world/WayFinder.h"

#include <algorithm>
#include <cfloat>
#include <queue>
#include <set>

#include "engine/physics/Body.h"
#include "world/FieldLayers.h"

constexpr float side = 0.5f;  // of a square
// The feet are 0.8 wide. Ways keep a little farther from walls, so that nothing stands between two free squares.
constexpr float feet = 0.4f, clearance = 0.45f;

constexpr Vec2 neighbours[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}};

static bool Meets(Vec2 from, Vec2 way, float radius) {
  constexpr uint32_t walls = 1u << int(FieldLayer::Default) | 1u << int(FieldLayer::Wall) |
                             1u << int(FieldLayer::SkillThroughWall) | 1u << int(FieldLayer::PlayerWall);
  return Physics().Cast(from, way.Normalized(), way.Length(), walls, radius).has_value();
}

WayFinder::WayFinder(Rect bounds)
    : origin(bounds.Min()),
      columns(std::max(int(bounds.width / side), 1)),
      rows(std::max(int(bounds.height / side), 1)),
      ground(size_t(columns) * size_t(rows)) {}

bool WayFinder::IsFree(Vec2 from, Vec2 to) { return !Meets(from, to - from, feet); }

std::optional<Vec2> WayFinder::NextCorner(Vec2 from, Vec2 goal, const Arrival& hasArrived) {
  int square = Search(from, goal, hasArrived);
  if (square == none) return WayOut(from, goal, hasArrived);
  while (before[square] != none && !IsFree(from, MiddleOf(square))) square = before[square];
  return MiddleOf(square);
}

// Feet fit into corners that ways keep off, and through the gaps that lead there. Who stands in one feels the way out,
// a little at a time, to the next place from which a way leads on.
std::optional<Vec2> WayFinder::WayOut(Vec2 from, Vec2 goal, const Arrival& hasArrived) {
  constexpr float step = 0.1f, slide = 0.35f;  // along the wall on which it leans
  constexpr size_t farthest = 3000, largestCorner = 200;
  struct Place {
    Vec2 at;
    int x, y;
    size_t before;
  };
  std::vector<bool> isVain(ground.size());
  auto noteVain = [&] {
    for (size_t i = 0; i < ground.size(); i++) isVain[i] = isVain[i] || lengths[i] < FLT_MAX;
  };
  auto mayLeadOn = [&](Vec2 place) {
    return std::ranges::any_of(neighbours, [&](Vec2 way) {
      const int square = SquareAt(place + way * side);
      return square != none && !isVain[square] && IsFree(square);
    });
  };
  noteVain();
  if (size_t(std::ranges::count(isVain, true)) > largestCorner) return std::nullopt;  // nobody gets to this goal
  std::vector<Place> places{{from, 0, 0, 0}};
  std::set<std::pair<int, int>> felt{{0, 0}};
  for (size_t i = 0; i < std::min(places.size(), farthest); i++) {
    const Place here = places[i];
    if (mayLeadOn(here.at)) {
      if (Search(here.at, goal, hasArrived) != none) {
        while (places[i].before != 0 && Meets(from, places[i].at - from, slide)) i = places[i].before;
        return places[i].at;
      }
      noteVain();
    }
    for (Vec2 way : neighbours) {
      const Place next{here.at + way * step, here.x + int(way.x), here.y + int(way.y), i};
      if (!felt.insert({next.x, next.y}).second || Meets(next.at, {}, feet)) continue;
      places.push_back(next);
    }
  }
  return std::nullopt;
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
