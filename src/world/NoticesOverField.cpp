#include "engine/stage/Stage.h"
#include "ui/popups/NoticePlace.h"
#include "units/body/UnitSkin.h"
#include "world/GameContainer.h"

namespace {

std::vector<StandingUnit> StandingUnits() {
  constexpr float name = 1.1f;  // above the head, in world units
  std::vector<StandingUnit> standing;
  GameContainer* field = GameContainer::Get();
  if (!field || !field->resMap) return standing;
  for (MovableUnit* unit : field->Units()) {
    if (unit->IsDead() || !unit->unitSkin) continue;
    const Vec2 size = unit->unitSkin->GetSize() * unit->UnitScale(), feet = unit->position;
    const Rect area =
        Rect::Between(ToCanvas(feet - Vec2{size.x / 2, 0}), ToCanvas(feet + Vec2{size.x / 2, size.y + name}));
    standing.push_back({area, unit->isLocalPlayer});
  }
  return standing;
}

const bool isAnswered = (standingUnits = StandingUnits, true);

}  // namespace
