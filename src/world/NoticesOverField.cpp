#include "engine/stage/Stage.h"
#include "ui/popups/NoticePlace.h"
#include "units/body/UnitSkin.h"
#include "world/GameContainer.h"

namespace {

std::vector<Rect> AreasOfUnits() {
  constexpr float name = 1.1f;  // above the head, in world units
  std::vector<Rect> areas;
  GameContainer* field = GameContainer::Get();
  if (!field || !field->resMap) return areas;
  for (MovableUnit* unit : field->Units()) {
    if (unit->IsDead() || !unit->unitSkin) continue;
    const Vec2 size = unit->unitSkin->GetSize() * unit->UnitScale(), feet = unit->position;
    areas.push_back(
        Rect::Between(ToCanvas(feet - Vec2{size.x / 2, 0}), ToCanvas(feet + Vec2{size.x / 2, size.y + name})));
  }
  return areas;
}

const bool isAnswered = (areasOfUnits = AreasOfUnits, true);

}  // namespace
