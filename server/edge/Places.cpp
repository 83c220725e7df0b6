#include "server/edge/Places.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

#include "core/RoomMode.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "rules/RoomKinds.h"
#include "server/edge/Habits.h"
#include "server/edge/MapFile.h"

namespace {

constexpr int openTo = 50;

Inhabitant Person(int dataID, Vec2 home) {
  return {.dataID = dataID, .team = Constants::TeamTag::NEUTRAL, .home = home, .habit = Wander, .range = 1, .rest = 7};
}

Inhabitant Monster(int dataID, Vec2 home, int count, int level = 1) {
  return {.dataID = dataID, .level = level, .count = count, .home = home, .habit = Hunt, .speed = 1.8f, .rest = 2};
}

Inhabitant Guarded(int dataID, Vec2 home, int level) {
  return {
      .dataID = dataID, .team = Constants::TeamTag::PLAYER, .level = level, .home = home, .speed = 0, .isCalled = true};
}

// The one place that there is while there are no game tables
Place Town() {
  return {.mapID = MapIDs::LOBBY,
          .mode = RoomMode::FIELD,
          .maxPlayers = openTo,
          .bounds = {-9, -12, 18, 24},
          .entrance = {0, -2},
          .inhabitants = {Person(1001, {3.5f, 4}), Person(1002, {-3.5f, 1.5f}), Monster(2001, {5, -8}, 3)}};
}

// Units live where the map gives their id, and those of a hunting field in all of its nests. Others are well apart from
// each other, however many there are.
std::vector<Vec2> HomesOf(const ResourceUnit& unit, const MapFile& file, size_t number, bool isOfNest) {
  constexpr float turn = 2.4f;
  std::vector<Vec2> homes = file.PlacesOf(std::to_string(unit.id));
  if (isOfNest) std::ranges::copy(file.PlacesOf("Nest"), std::back_inserter(homes));
  float angle = turn * float(number), distance = 2.5f * std::sqrt(float(number) + 1);
  if (homes.empty()) homes.push_back(Vec2{std::cos(angle), std::sin(angle)} * distance);
  return homes;
}

Place FromTables(const ResourceMap& map) {
  MapFile file(map.fileNames.empty() ? "" : map.fileNames[0]);
  Place place{.mapID = map.id,
              .mode = map.mode,
              .maxPlayers = RoomKindOf(map).isPlace ? openTo : map.maxPlayers,
              .bounds = file.bounds,
              .walls = file.walls};
  for (const MapFile::Spot& spot : file.places) place.spawners.emplace(spot.name, spot.position);
  place.entrance = place.Entrance("Spawn");

  std::set<int> monsters;
  for (auto& [key, id] : map.monsterID.Entries()) monsters.insert(id);
  for (const ResourceUnit* unit : ResourceManager::Get().Units()) {
    bool isBoss = unit->id == map.bossID, isHere = unit->spawnMapID == map.id || monsters.contains(unit->id) || isBoss;
    if (!isHere) continue;
    const bool isPerson = unit->ContainsTag(Tag::NPC), isOfNest = map.IsHuntable() && !isPerson && !isBoss;
    for (Vec2 home : HomesOf(*unit, file, place.inhabitants.size(), isOfNest)) {
      const bool isGuarded = unit->spawnMapID == map.id && map.ContainsTag(Tag::MULTIPLE_TARGET);
      const int level = std::max(map.fieldLevel, 1);
      place.inhabitants.push_back(isPerson    ? Person(unit->id, home)
                                  : isGuarded ? Guarded(unit->id, home, level)
                                              : Monster(unit->id, home, 1, level));
      place.inhabitants.back().isOfNest = isOfNest;
      if (!isBoss) continue;
      place.inhabitants.back().habit = HuntAloud;
      place.inhabitants.back().roams = true;
    }
  }
  return place;
}

}  // namespace

bool Covers(const std::vector<Vec2>& wall, Vec2 point) {
  bool isLeft = false, isRight = false;  // of some edge
  for (size_t i = 0; i < wall.size(); i++) {
    Vec2 corner = wall[i], edge = wall[(i + 1) % wall.size()] - corner, way = point - corner;
    float side = edge.x * way.y - edge.y * way.x;
    isLeft |= side > 0;
    isRight |= side < 0;
  }
  return isLeft != isRight;
}

bool Place::IsFree(Vec2 point) const {
  return std::ranges::none_of(walls, [point](const std::vector<Vec2>& wall) { return Covers(wall, point); });
}

Vec2 Place::Inside(Vec2 point) const {
  const Vec2 min = bounds.Min(), max = bounds.Max();
  return {std::clamp(point.x, min.x, max.x), std::clamp(point.y, min.y, max.y)};
}

Vec2 Place::Ground(Vec2 point) const {
  constexpr float step = 0.4f, farthest = 20;
  constexpr int directions = 16;
  for (float distance = 0; distance < farthest; distance += step) {
    for (int i = 0; i < directions; i++) {
      const float angle = 2 * std::numbers::pi_v<float> * float(i) / directions;
      const Vec2 near = Inside(point + Vec2{std::cos(angle), std::sin(angle)} * distance);
      if (IsFree(near)) return near;
    }
  }
  return Inside(point);
}

std::optional<Place> FindPlace(int mapID) {
  if (const ResourceMap* map = ResourceMap::Get(mapID)) return FromTables(*map);
  if (mapID == MapIDs::LOBBY && ResourceManager::Get().Maps().empty()) return Town();
  return std::nullopt;
}
