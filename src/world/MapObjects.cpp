#include "world/MapObjects.h"

#include <nlohmann/json.hpp>
#include <numbers>

#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "world/GameContainer.h"

REGISTER(MapObject)
REGISTER(MapObstacle)
REGISTER(MapSpawner)

MapObject* MapObject::Find(std::string_view key) {
  std::vector<MapObject*> all = Scene()->AllInChildren<MapObject>();
  auto found = std::ranges::find(all, key, &MapObject::key);
  return found == all.end() ? nullptr : *found;
}

std::string MapObstacle::Dump() const {
  const Vec2 min = node->GlobalRect().Min(), max = node->GlobalRect().Max();
  return nlohmann::ordered_json{{"xmin", min.x}, {"xmax", max.x}, {"ymin", min.y}, {"ymax", max.y}}.dump();
}

// --- Small things that maps and displays place where they need them

// Hides something on one of the maps that share a file.
class DisableWhenMap : public Component {
  FIELDS(Component, id, target)
 public:
  void Created() override {
    const ResourceMap* map = GameContainer::Get() ? GameContainer::Get()->resMap : nullptr;
    if (map && map->id == id) target->SetActive(false);
  }

 private:
  int id = 0;
  Ref<Node> target;
};
REGISTER(DisableWhenMap)

// Shows something only where this kind of game is played.
class OnlyOnMapType : public Component {
  FIELDS(Component, mapType, target)
 public:
  void Created() override {
    const ResourceMap* map = GameContainer::Get() ? GameContainer::Get()->resMap : nullptr;
    if (map && map->type == mapType) target->SetActive(true);
  }

 private:
  MapType mapType = MapType::NONE;
  Ref<Node> target;
};
REGISTER(OnlyOnMapType)

// Circles its pivot by the server's clock, so that everybody sees it at the same place.
class SynchronizedSpinner : public Component {
  FIELDS(Component, pivotNode, rotateRadius, rotatePeriod, rotatePhase)
 public:
  void Update() override {
    if (!pivotNode || rotateRadius <= 0 || rotatePeriod <= 0) return;
    double degrees = 360 / double(rotatePeriod) * std::fmod(edgeClock.ServerTime(), rotatePeriod) + rotatePhase;
    float angle = float(degrees * std::numbers::pi / 180);
    node->SetGlobalPosition(pivotNode->GlobalPosition() + Vec2{-std::sin(angle), std::cos(angle)} * rotateRadius);
  }

 private:
  Maybe<Node> pivotNode;                                      // "pivot" is every node's own
  float rotateRadius = 0, rotatePeriod = 0, rotatePhase = 0;  // world units, seconds a turn, degrees
};
REGISTER(SynchronizedSpinner)
