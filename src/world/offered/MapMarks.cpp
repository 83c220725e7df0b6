#include "world/offered/MapMarks.h"

#include <nlohmann/json.hpp>
#include <numbers>

#include "data/ResourceMap.h"
#include "engine/physics/Collider.h"
#include "world/GameContainer.h"

REGISTER(MapObstacle)
REGISTER(MapSpawner)

std::string MapObstacle::Dump() const {
  const BoxCollider* box = node->Get<BoxCollider>();
  const Rect bounds = box ? box->Bounds() : node->GlobalRect();
  const Vec2 min = bounds.Min(), max = bounds.Max();
  return nlohmann::ordered_json{{"xmin", min.x}, {"xmax", max.x}, {"ymin", min.y}, {"ymax", max.y}}.dump();
}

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
