#include "units/controls/AutoMode.h"

#include <array>
#include <cfloat>

#include "core/Clock.h"
#include "core/Geometry.h"
#include "data/MapType.h"
#include "data/ResourceBuff.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "engine/frame/Time.h"
#include "engine/physics/Body.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "prefs/GameSettings.h"
#include "rules/WeaponGrowth.h"
#include "units/body/UnitSkin.h"
#include "units/buffs/UnitBuff.h"
#include "units/skills/ChainedSkills.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

constexpr float untilDecision = 0.125f, untilNewTarget = 0.5f;  // seconds

bool AutoMode::AutoModeEnabled() {
  GameContainer* field = GameContainer::Get();
  const ResourceMap* map = field ? field->resMap : nullptr;
  if (!map || map->type == MapType::LOBBY || !gameSettings.autoMode.Get()) return false;
  return !map->ContainsTag(Tag::NO_AUTO_MOVE) && !field->myPlayerMovementBlocked;
}

// --- where it goes

void AutoMode::UpdateAutoMove() {
  // At a corner it does not wait for the time to go on. On a slow phone a frame leads past it, and the next one back.
  const float there = std::max(0.2f, TUnit().move_speed() * float(Time().delta));
  double now = Time().utc;
  bool isThere = autoMoveTarget && Distance(*autoMoveTarget, Center()) < there;
  if (now < nextAutoMove && !isThere) return autoMoveTarget ? Move(*autoMoveTarget - Center()) : StopMove();
  float pause = collided ? std::max(untilDecision, TUnit().attack_interval() / 2) : untilDecision;
  nextAutoMove = now + Ratio(pause, Time().scale);
  autoMoveTarget.reset();

  if (!IsValidTarget(target.Get()) || (walksToTarget && IsWayBlocked())) ClearTarget();
  if (!target || now > nextRefreshTarget) {
    nextRefreshTarget = now + Ratio(untilNewTarget, Time().scale);
    float aware = AwareDistance() * AwareDistance();
    RefreshTarget(FLT_MAX, aware, aware, true);
  }
  if (!target) return StopMove();
  bool keepsDistance = gameSettings.advancedAuto.Get();
  if (keepsDistance && Flee()) return;
  Approach(keepsDistance);
}

// An enemy that stands in the way is a better target.
bool AutoMode::IsWayBlocked() {
  constexpr float ahead = 0.7f;
  GameContainer* field = GameContainer::Get();
  for (MovableUnit* unit : field->Units()) {
    if (!IsValidTarget(unit)) continue;
    Vec2 way = unit->GetClosestAttackPosition(Center()) - Center();
    float near = 2 * (AttackRange() + unit->AttackRange());
    if (Dot(direction, Utility::Normalize(way)) >= ahead && way.LengthSquared() < near * near) return true;
  }
  return false;
}

// Away from enemies that are too near, as long as no weapon is ready.
bool AutoMode::Flee() {
  if (IsAttackDue() || !GameContainer::Get()->mapRoot) return false;
  const std::optional<Vec2> enemies = PressingEnemies();
  if (!enemies) return false;
  constexpr float farAway = 10;
  autoMoveTarget = Center() + AwayFrom(*enemies) * farAway;
  Move(*autoMoveTarget - Center());
  return true;
}

// Or has only just been
bool AutoMode::IsAttackDue() {
  const double now = edgeClock.ServerTime(), interval = TUnit().attack_interval();
  const bool isReady = GetNextEquipSkillID() != 0 && now >= nextAttackAt + interval * 0.5;
  return isReady || now <= lastAttackAt + interval * 0.2;
}

// The middle of those that it watches, if that or the nearest of them is too near
std::optional<Vec2> AutoMode::PressingEnemies() const {
  const float aware = AwareDistance(), watched = aware * 0.9f, tooNear = aware * 0.8f;
  const Vec2 center = Center();
  Vec2 sum;
  int count = 0;
  float nearest = FLT_MAX, nearestCenter = FLT_MAX;
  for (MovableUnit* unit : GameContainer::Get()->Units()) {
    if (!IsValidTarget(unit)) continue;
    const Vec2 place = unit->GetClosestAttackPosition(center);
    const float distance = Distance(place, center);
    if (distance >= watched) continue;
    sum += place;
    count++;
    if (distance >= nearest) continue;
    nearest = distance;
    nearestCenter = Distance(unit->Center(), center);
  }
  if (count == 0) return {};
  const Vec2 middle = sum / float(count);
  return Distance(middle, center) < tooNear || nearestCenter < tooNear ? std::optional(middle) : std::nullopt;
}

// Near the edge of the map along that, instead of into it
Vec2 AutoMode::AwayFrom(Vec2 enemies) const {
  const Vec2 min = GameContainer::Get()->mapRoot->boundsMin, max = GameContainer::Get()->mapRoot->boundsMax;
  const Vec2 center = Center();
  const float toEdge = std::min(
      {std::abs(min.x - center.x), std::abs(min.y - center.y), std::abs(max.x - center.x), std::abs(max.y - center.y)});
  enemies.x = std::clamp(enemies.x, min.x + 1, std::max(max.x - 1, min.x + 1));
  enemies.y = std::clamp(enemies.y, min.y + 1, std::max(max.y - 1, min.y + 1));
  const Vec2 towards = Utility::Normalize(enemies - center);
  return toEdge < AwareDistance() * 0.3f ? Vec2{-towards.y, towards.x} : -towards;
}

// It begins to walk a little farther away than it stops.
void AutoMode::Approach(bool keepsDistance) {
  const Vec2 center = Center();
  Vec2 way = (keepsDistance ? target->position : target->GetClosestAttackPosition(center)) - center;
  float aware = AwareDistance() * AwareDistance(), stop = keepsDistance ? 0.75f : 0.64f, start = 0.9f;
  bool isFar = way.LengthSquared() > aware * start || (walksToTarget && way.LengthSquared() >= aware * stop);
  walksToTarget = isFar || !CanHitFrom(center);
  if (!walksToTarget) return StopMove();
  autoMoveTarget = FindWay(center + way, std::sqrt(aware * stop));
  if (autoMoveTarget) return Move(*autoMoveTarget - center);
  target = GetRandomEnemy();  // somebody else may be easier to get at
  StopMove();
}

// Straight on where it can, else to the next corner of a way around. It ends within `reach` of the goal.
std::optional<Vec2> AutoMode::FindWay(Vec2 goal, float reach) {
  const Vec2 lift = Center() - position;  // its feet walk, but it fights from its center
  const Vec2 end = Center() + (goal - Center()).Normalized() * std::max(Distance(goal, Center()) - reach, 0.0f);
  MapRoot2* map = GameContainer::Get()->mapRoot.Get();
  if (!map || (WayFinder::IsFree(position, end - lift) && CanHitFrom(end))) return goal;
  if (!wayFinder) wayFinder.emplace(Rect::Between(map->boundsMin, map->boundsMax));
  auto hasArrived = [&](Vec2 place) { return Distance(place + lift, goal) < reach && CanHitFrom(place + lift); };
  std::optional<Vec2> corner = wayFinder->NextCorner(position, goal - lift, hasArrived);
  return corner ? std::optional(*corner + lift) : std::nullopt;
}

// No wall would catch what it throws at its target, which is as wide as a pinwheel.
bool AutoMode::CanHitFrom(Vec2 center) const {
  constexpr float halfWidth = 0.3f;
  const Vec2 way = target->GetClosestAttackPosition(center) - center, ahead = way.Normalized();
  const Vec2 beside = Vec2{-ahead.y, ahead.x} * halfWidth;
  return std::ranges::none_of(std::array{Vec2(), beside, -beside}, [&](Vec2 side) {
    return bool(Physics().Cast(center + side, ahead, way.Length(), 1u << int(FieldLayer::Wall)));
  });
}

// --- whom it fights

void AutoMode::ClearTarget() {
  target = nullptr;
  targetFixed = false;
}

void AutoMode::RefreshTarget(float targetResetSquaredDistance, float maxSquaredDistance,
                             float targetRefreshSquaredDistance, bool randomIfNoTarget) {
  MovableUnit* closest = GetClosestEnemy(maxSquaredDistance);
  if (target && closest) {
    float distance = (target->GetClosestAttackPosition(Center()) - Center()).LengthSquared();
    bool isTooFar = targetRefreshSquaredDistance > 0 && distance > targetRefreshSquaredDistance;
    if (distance > targetResetSquaredDistance || isTooFar) ClearTarget();
  }
  if (!target) {
    ClearTarget();
    target = closest;
  }
  if (!target && randomIfNoTarget) {
    GameContainer* field = GameContainer::Get();
    bool isRandom = field && field->resMap && field->resMap->autoMoveRandomTarget;
    target = isRandom ? GetRandomEnemy() : GetClosestEnemy(FLT_MAX);
  }
  MarkTarget();
}

void AutoMode::MarkTarget() {
  if (!target) return;
  if (oldTarget) oldTarget->unitSkin->targetCircle->SetActive(false);
  target->unitSkin->targetCircle->SetActive(true);
  oldTarget = target;
}

// --- what it throws

// Whenever it stands still. Buffs may cast as well.
void AutoMode::UseSkillsByItself() {
  GameContainer* field = GameContainer::Get();
  if (field->myPlayerSkillBlocked || IsDead() || HasBuffByTag(Tag::INVISIBLE)) return;
  bool stands = !HasState(UnitState::RUNNING | UnitState::KNOCKBACK) && !moved;
  if (stands && field->resMap && !field->HasTag(Tag::NO_AUTO_ATTACK)) UseEquipSkill();
  const network::TUnitBuffs mine = TUnit().buffs();  // a skill may change them
  for (const network::TBuff& buff : mine.buffs()) {
    const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
    if (!data) continue;
    for (const ::UseSkill& entry : data->useSkills) {
      if (IsValid(entry, *this, buff.out_level()) && UseSkill({.dataID = entry.id})) AnimateBuff(buff.id());
    }
  }
}

void AutoMode::UseEquipSkill() {
  if (equipSkillDisabled || edgeClock.ServerTime() < nextAttackAt) return;
  EquipSkill next = GetNextEquipSkillIDAndIndex();
  if (next.skillID == 0) return;
  float aware = AwareDistance() * AwareDistance();
  if (!IsValidTarget(target.Get())) ClearTarget();
  RefreshTarget(aware, aware, 0, false);
  if (!target) return;
  Vec2 way = target->GetClosestAttackPosition(Center()) - Center();
  if (way.LengthSquared() > aware) return;
  *nextEquipSkillIndex = (next.index + *nextEquipSkillIndex + 1) % weaponSlotCount;
  Look(way);
  UseSkill({.dataID = next.skillID});
}

// The weapons take turns. Those that a map gives do not: the first that is ready is thrown.
AutoMode::EquipSkill AutoMode::GetNextEquipSkillIDAndIndex() {
  auto skillOf = [&](int itemID) {
    const ResourceItem* item = ResourceItem::Get(itemID);
    const int id = item ? ReplacedSkillID(item->defaultSkillID) : 0;
    return id != 0 && CanUseSkill(id) ? id : 0;
  };
  GameContainer* field = GameContainer::Get();
  if (field && field->resMap && !field->resMap->eventWeaponIDs.empty()) {
    for (int itemID : field->resMap->eventWeaponIDs) {
      if (int id = skillOf(itemID)) return {id, 0};
    }
    return {};
  }
  if (!Room::Get()) return {};
  const ItemList& weapons = Room::Get()->MyTRoomPlayerEquipItems();
  for (int i = 0; i < weaponSlotCount; i++) {
    size_t slot = size_t(i + *nextEquipSkillIndex) % weaponSlotCount;
    const ItemPtr item = slot < weapons.size() ? weapons[slot] : nullptr;
    if (int id = item ? skillOf(item->data_id()) : 0) return {id, i};
  }
  return {};
}
