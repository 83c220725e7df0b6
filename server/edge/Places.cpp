#include "server/edge/Places.h"

#include <cmath>
#include <set>

#include "core/RoomMode.h"
#include "data/ResourceManager.h"
#include "server/edge/Habits.h"

namespace {

// Maps will say this themselves.
constexpr Rect bounds{-9, -12, 18, 24};
constexpr Vec2 entrance{0, -2};

constexpr int openTo = 50, monstersOfAKind = 5;

Inhabitant Person(int dataID, Vec2 home) {
  return {.dataID = dataID, .team = Constants::TeamTag::NEUTRAL, .home = home, .habit = Wander, .rest = 7};
}

Inhabitant Monster(int dataID, Vec2 home, int count, int level = 1) {
  return {.dataID = dataID, .level = level, .count = count, .home = home, .habit = Hunt, .speed = 1.8f, .rest = 2};
}

// The one place that there is while there are no game tables
Place Town() {
  return {.mapID = lobbyMapID,
          .mode = RoomMode::FIELD,
          .maxPlayers = openTo,
          .bounds = bounds,
          .entrance = entrance,
          .inhabitants = {Person(1001, {3.5f, 4}), Person(1002, {-3.5f, 1.5f}), Monster(2001, {5, -8}, 3)}};
}

// Well apart from each other, however many there are.
Vec2 HomeOf(size_t number) {
  constexpr float turn = 2.4f;
  float angle = turn * float(number), distance = 2.5f * std::sqrt(float(number) + 1);
  return Vec2{std::cos(angle), std::sin(angle)} * distance;
}

Place FromTables(const ResourceMap& map) {
  Place place{.mapID = map.id,
              .mode = map.mode,
              .maxPlayers = map.mode == RoomMode::FIELD ? openTo : map.maxPlayers,
              .bounds = bounds,
              .entrance = entrance};
  std::set<int> monsters;
  for (auto& [key, id] : map.monsterID.Entries()) monsters.insert(id);
  for (const ResourceUnit* unit : ResourceManager::Get().GetUnits()) {
    Vec2 home = HomeOf(place.inhabitants.size());
    bool isBoss = unit->id == map.bossID, isHere = unit->spawnMapID == map.id || monsters.contains(unit->id) || isBoss;
    if (isHere && unit->ContainsTag(Tag::NPC))
      place.inhabitants.push_back(Person(unit->id, home));
    else if (isHere)
      place.inhabitants.push_back(Monster(unit->id, home, isBoss ? 1 : monstersOfAKind, std::max(map.fieldLevel, 1)));
  }
  return place;
}

}  // namespace

std::optional<Place> FindPlace(int mapID) {
  if (const ResourceMap* map = ResourceMap::Get(mapID)) return FromTables(*map);
  if (mapID == lobbyMapID && ResourceManager::Get().GetMaps().empty()) return Town();
  return std::nullopt;
}
