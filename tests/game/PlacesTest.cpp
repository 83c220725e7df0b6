// Who can stand where, on every map of the game as its server sees it.
#include <gtest/gtest.h>

#include <map>
#include <queue>
#include <set>

#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "game/autoplay/Session.h"
#include "server/edge/Places.h"

namespace {

constexpr float step = 0.5f;
using Square = std::pair<int, int>;
Square SquareOf(Vec2 point) { return {int(std::lround(point.x / step)), int(std::lround(point.y / step))}; }

// To which one can walk from where players come in
std::set<Square> GroundOf(const Place& place) {
  std::set<Square> ground;
  std::queue<Square> next({SquareOf(place.entrance)});
  while (!next.empty()) {
    const auto [x, y] = next.front();
    next.pop();
    const Vec2 point{float(x) * step, float(y) * step};
    if (!place.bounds.Contains(point) || !place.IsFree(point) || !ground.insert({x, y}).second) continue;
    for (auto [dx, dy] : {Square{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) next.push({x + dx, y + dy});
  }
  return ground;
}

bool IsOn(const std::set<Square>& ground, Vec2 point) {
  const auto [x, y] = SquareOf(point);
  for (int dx = -1; dx <= 1; dx++) {
    for (int dy = -1; dy <= 1; dy++) {
      if (ground.contains({x + dx, y + dy})) return true;
    }
  }
  return false;
}

}  // namespace

TEST(Places, WhoeverIsPutSomewhereStandsOnItsGround) {
  Session game;
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    if (map->fileNames.empty()) continue;
    const Place place = *FindPlace(map->id);
    const std::set<Square> ground = GroundOf(place);
    auto expectGround = [&](Vec2 wanted, const std::string& who) {
      const Vec2 point = place.Ground(wanted);
      EXPECT_TRUE(IsOn(ground, point)) << map->id << ' ' << std::string(map->fileNames[0]) << ": " << who << " at "
                                       << wanted.x << ' ' << wanted.y << " stands at " << point.x << ' ' << point.y;
    };
    for (auto& [name, point] : place.spawners) expectGround(point, name);
    for (const Inhabitant& one : place.inhabitants) {
      if (!one.flies) expectGround(one.home, std::to_string(one.dataID));
    }
    for (float y = place.bounds.y - 2; y < place.bounds.Max().y + 2; y += 1.5f) {
      for (float x = place.bounds.x - 2; x < place.bounds.Max().x + 2; x += 1.5f) expectGround({x, y}, "whoever");
    }
  }
}

TEST(Places, InvitationsSayWhereTheyLead) {
  for (const char* language : {"English", "Korean"}) {
    Session game({.language = language});
    for (const ResourceMap* map : ResourceManager::Get().Maps()) {
      if (map->fileNames.empty() || FindPlace(map->id)->maxPlayers == 1) continue;
      EXPECT_NE(map->invitationName, "") << map->id << " in " << language;
    }
  }
}

TEST(Places, EverybodyLivesAtTheSamePlaceInEveryLanguage) {
  auto homes = [](const char* language) {
    Session game({.language = language});
    std::map<std::pair<int, int>, std::vector<float>> found;  // by map and unit
    for (const ResourceMap* map : ResourceManager::Get().Maps()) {
      if (map->fileNames.empty()) continue;
      const Place place = *FindPlace(map->id);
      for (const Inhabitant& one : place.inhabitants)
        found[{map->id, one.dataID}].insert(found[{map->id, one.dataID}].end(), {one.home.x, one.home.y});
    }
    return found;
  };
  EXPECT_EQ(homes("English"), homes("Korean"));
}
