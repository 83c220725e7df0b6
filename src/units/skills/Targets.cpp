// Who is an ally, who an enemy, and who is the nearest of them.
#include "core/Random.h"
#include "data/ResourceUnit.h"
#include "engine/physics/Body.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "units/MovableUnit.h"
#include "world/FieldLayers.h"
#include "world/GameContainer.h"

// Nobody when there is no field.
template <class Visit>
static void ForUnits(Visit visit) {
  GameContainer* field = GameContainer::Get();
  if (!field) return;
  for (MovableUnit* unit : field->Units()) visit(*unit);
}

bool MovableUnit::IsAllyWith(const network::TUnit& other) const { return AreAllies(*tunit, other); }
bool MovableUnit::IsAllyWith(const MovableUnit* other) const { return other && IsAllyWith(*other->tunit); }

bool MovableUnit::IsValidTarget(const MovableUnit* other) const {
  if (!other || other == this || other->IsDead() || IsAllyWith(other)) return false;
  for (Tag tag : {Tag::IGNORE_TARGET, Tag::INVINCIBLE}) {
    if (other->resUnit->ContainsTag(tag)) return false;
  }
  return !other->HasBuffByTag(Tag::INVISIBLE) && !other->HasBuffByTag(Tag::INVINCIBLE);
}

Vec2 MovableUnit::GetClosestAttackPosition(Vec2 to) const {
  Vec2 way = to - Center();
  float distance = way.Length(), range = AttackRange();
  return distance < range ? Center() : Center() + way * Ratio(range, distance);
}

MovableUnit* MovableUnit::GetClosestEnemy(float maxSquaredDistance) const {
  return GetClosestEnemyFromPosition(Center(), {}, maxSquaredDistance);
}

MovableUnit* MovableUnit::GetClosestEnemyFromPosition(Vec2 from, const Filter& accepts,
                                                      float maxSquaredDistance) const {
  MovableUnit* closest = nullptr;
  ForUnits([&](MovableUnit& unit) {
    float distance = (unit.GetClosestAttackPosition(from) - from).LengthSquared();
    if (distance >= maxSquaredDistance || (accepts && !accepts(unit)) || !IsValidTarget(&unit)) return;
    closest = &unit;
    maxSquaredDistance = distance;
  });
  return closest;
}

MovableUnit* MovableUnit::GetRandomEnemy() const {
  std::vector<MovableUnit*> enemies;
  ForUnits([&](MovableUnit& unit) {
    if (IsValidTarget(&unit)) enemies.push_back(&unit);
  });
  return Utility::PickOne(enemies);
}

MovableUnit* MovableUnit::LookAtClosestEnemy(float maxDistance) {
  constexpr Vec2 eyes{0, 0.5f};
  constexpr float nearby = 1;  // so near nothing hides it
  MovableUnit* closest = nullptr;
  auto search = [&](Vec2 from, float ownSize, auto sees) {
    ForUnits([&](MovableUnit& unit) {
      float distance = Distance(from, unit.position) - ownSize;
      if (&unit == this || unit.IsDead() || unit.IsAllyWith(this) || distance > maxDistance) return;
      if (distance > nearby && !sees(unit.position + eyes - from, distance)) return;
      closest = &unit;
      maxDistance = distance;
    });
  };
  Vec2 from = position + eyes;
  search(from, 1, [&](Vec2 way, float distance) {
    return !Physics().Cast(from, way.Normalized(), distance, 1u << int(FieldLayer::Default));
  });
  if (!closest) search(from += eyes, 0, [](Vec2, float) { return true; });
  if (closest) Look(closest->position - from);
  return closest;
}
