#include "world/CoversField.h"

#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"

REGISTER(CoversField)

std::vector<Rect> CoversField::Areas() {
  std::vector<Rect> areas;
  for (const CoversField* part : shown) {
    if (part->node->opacity > 0) areas.push_back(part->node->GlobalRect());
  }
  return areas;
}

static bool IsOverPlayer(const Rect& area) {
  const MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!me || !me->unitSkin) return false;
  const Vec2 size = me->unitSkin->GetSize() * me->UnitScale(), half{size.x / 2, 0};
  return area.Overlaps(Rect::Between(ToCanvas(me->position - half), ToCanvas(me->position + half + Vec2{0, size.y})));
}

void CoversField::LateUpdate() {
  constexpr float pale = 0.35f, seconds = 0.2f;
  if (!yields) return;
  const float step = Time().realDelta / seconds;
  node->opacity = std::clamp(node->opacity + (IsOverPlayer(node->GlobalRect()) ? -step : step), pale, 1.0f);
}
