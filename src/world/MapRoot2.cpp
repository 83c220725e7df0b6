#include "world/MapRoot2.h"

#include "engine/base/Log.h"
#include "engine/physics/Collider.h"
#include "world/GameContainer.h"

REGISTER(MapRoot2)

void MapRoot2::Started() {
  const GameContainer* field = GameContainer::Get();
  if (!field) return;  // somebody only looks at the map
  for (const MinimapObject& one : minimapObjects) {
    if (one.target) continue;
    LogError(
        R"(Missing Target for minimap object at Map = {}! Please check "MapRoot"-"Minimap Objects" settings in map scene.)",
        field->resMap ? field->resMap->id : 0);
  }
  CreateWalls();
}

void MapRoot2::CreateWalls() {
  constexpr float thickness = 10;
  const Rect bounds = Bounds();
  // Around the field, beginning that far outside of it
  auto surround = [&](float gap, FieldLayer layer) {
    Vec2 min = bounds.Min() - Vec2{gap, gap}, max = bounds.Max() + Vec2{gap, gap};
    Vec2 outerMin = bounds.Min() - Vec2{thickness, thickness}, outerMax = bounds.Max() + Vec2{thickness, thickness};
    CreateWall(outerMin, {outerMax.x, min.y}, layer);
    CreateWall({max.x, min.y}, {outerMax.x, max.y}, layer);
    CreateWall({outerMin.x, max.y}, outerMax, layer);
    CreateWall({outerMin.x, min.y}, {min.x, max.y}, layer);
  };
  surround(0, FieldLayer::SkillThroughWall);
  surround(skillThroughWallSize, FieldLayer::Wall);

  if (innerBoundsSize.x <= 0 || innerBoundsSize.y <= 0) return;
  constexpr float depth = 2, thinnest = 0.5f;  // skills reach so far into it, but through no long one
  const Rect inner = Around(innerBoundsOffset, innerBoundsSize);
  CreateWall(inner.Min(), inner.Max(), FieldLayer::SkillThroughWall);
  if (std::max(inner.width, inner.height) <= 2 * depth) return;
  auto insetOf = [](float side) { return side > 2 * depth ? depth : std::max((side - thinnest) / 2, 0.0f); };
  const Vec2 inset{insetOf(inner.width), insetOf(inner.height)};
  CreateWall(inner.Min() + inset, inner.Max() - inset, FieldLayer::Wall);
}

void MapRoot2::CreateWall(Vec2 min, Vec2 max, FieldLayer layer) {
  if (min.x >= max.x || min.y >= max.y) return;
  Node* wall = Node::New(NameOf(layer));
  wall->SetSize(max - min);
  wall->SetPosition((min + max) * 0.5f + wallOffset);
  auto* collider = wall->Add<BoxCollider>();
  collider->physicsLayer = {int(layer)};
  collider->solid = true;
  wall->SetParent(node);
}
