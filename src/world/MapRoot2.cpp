#include "world/MapRoot2.h"

#include "engine/physics/Collider.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/SceneLoader.h"
#include "world/GameContainer.h"

REGISTER(MapRoot2)

void MapRoot2::Created() {
  boundsMin = boundsOffset - boundsSize / 2;
  boundsMax = boundsOffset + boundsSize / 2;
  paddedMin = paddingOffset - (boundsSize / 2 + padding);
  paddedMax = paddingOffset + (boundsSize / 2 + padding);
  if (!MyPlayer::Get()) SceneLoader::Get().LoadScene(SceneLoader::login);
}

void MapRoot2::Started() {
  if (!GameContainer::Get()) return;  // somebody only looks at the map
  CreateWalls();
  if (innerBoundsSize.x > 0 && innerBoundsSize.y > 0) CreateInnerWalls();
}

void MapRoot2::CreateWalls() {
  constexpr float thickness = 10;
  const Vec2 outerMin = boundsMin - Vec2{thickness, thickness}, outerMax = boundsMax + Vec2{thickness, thickness};
  // Around the field, beginning that far outside of it
  auto surround = [&](float gap, const char* layer) {
    const Vec2 min = boundsMin - Vec2{gap, gap}, max = boundsMax + Vec2{gap, gap};
    CreateWall(outerMin.x, outerMin.y, outerMax.x, min.y, layer);
    CreateWall(max.x, min.y, outerMax.x, max.y, layer);
    CreateWall(outerMin.x, max.y, outerMax.x, outerMax.y, layer);
    CreateWall(outerMin.x, min.y, min.x, max.y, layer);
  };
  surround(0, "SkillThroughWall");
  surround(skillThroughWallSize, "Wall");
}

// Skills reach a little into the block, but through no long one, however thin that is.
void MapRoot2::CreateInnerWalls() {
  constexpr float depth = 2, thinnest = 0.5f;
  const Vec2 min = innerBoundsOffset - innerBoundsSize / 2, max = innerBoundsOffset + innerBoundsSize / 2;
  CreateWall(min.x, min.y, max.x, max.y, "SkillThroughWall");
  if (std::max(innerBoundsSize.x, innerBoundsSize.y) <= 2 * depth) return;
  auto insetOf = [](float side) { return side > 2 * depth ? depth : std::max((side - thinnest) / 2, 0.0f); };
  const Vec2 inset{insetOf(innerBoundsSize.x), insetOf(innerBoundsSize.y)};
  CreateWall(min.x + inset.x, min.y + inset.y, max.x - inset.x, max.y - inset.y, "Wall");
}

void MapRoot2::CreateWall(float minX, float minY, float maxX, float maxY, std::string_view layer) {
  if (minX >= maxX || minY >= maxY) return;
  Node* wall = Node::New(layer);
  wall->SetSize({maxX - minX, maxY - minY});
  wall->SetPosition(Vec2{minX + maxX, minY + maxY} / 2 + wallOffset);
  auto* collider = wall->Add<BoxCollider>();
  ReadText(layer, collider->physicsLayer);
  collider->solid = true;
  wall->SetParent(node);
}
