/*
 * Sets up a pooled shot for one use and moves it until its time is over or it reaches its target.
 * Initialize settles direction and position first, as they take the first draws, then size,
 * velocity and times, then trail, effects and looks. Update looks after expiry, changes of
 * direction, spin and touched units frame by frame, while PhysicsStep does the homing, the
 * circling and the distance to the sender. Both steer through dir and the velocity of the body,
 * and both do nothing once destroyed is set.
 */
#include "units/skills/ShotSkill.h"

#include <ranges>

#include "core/Geometry.h"
#include "core/ItemIDs.h"
#include "data/ResourceBuff.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "net/messages/field.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "shell/Sounds.h"
#include "shell/player/PlayState.h"
#include "units/effects/CustomEffectManager.h"
#include "units/effects/FieldEffects.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

REGISTER(ShotSkill)

constexpr float fullTurn = 6.2831855f;  // radians, as all clients have it

static Vec2 Towards(float radians) { return {std::cos(radians), std::sin(radians)}; }

static float AngleOf(Vec2 direction) { return std::atan2(direction.y, direction.x); }

// Whole frames, and a little less: so that a hit which is due is not missed by a hair. Less than a frame is 0, which
// means "once", so one frame that happened to take long must not count as it is.
static float InFrames(float seconds) {
  // A hitch is counted as 0.05 s at most. With frames of 0.02 s, 0.11 s holds 5 whole frames,
  // which gives 5 * 0.02 * 0.9 = 0.09 s. When no time passes there is no frame to count, so just
  // the margin is taken off.
  constexpr float longestFrame = 0.05f;
  float frame = std::min(Time().delta, longestFrame);
  return frame > 0 ? frame * 0.9f * std::trunc(seconds / frame) : seconds * 0.9f;
}

// --- its start. All clients take the same draws: none may be left out, added or moved.

float ShotSkill::NextRandomFloat() {
  // Seeded at the first draw of each use: Initialize resets it, so a shot from the pool never goes
  // on with the numbers of its last flight.
  if (!random) random.emplace(seed);
  return random->NextFloat();
}

bool ShotSkill::Initialize(const Start& start) {
  resSkill = &start.resSkill;
  sender = &start.sender;
  target = start.target;
  level = start.level;
  seed = start.seed;
  options = start.options;
  excludedTargets = start.excludedTargets;
  random.reset();
  body = node->Get<Body>();
  animator = node->GetInChildren<StateMachine>();

  // The direction draws before the position does. Swapping these two calls would hand each the
  // other's numbers.
  dir = StartDirection(start);
  Vec2 place = StartPosition(start.pos);
  node->SetPosition(place);
  node->SetRotation(0);
  Face(dir);
  // Where FlyToTarget and Track head for once the target is lost.
  lastTargetPosition = target ? target->Center() : place;
  if (resSkill->ContainsTag(Tag::DIR_SCALE) && dir.x < 0) node->SetScale(node->Scale() * Vec2{-1, 1});
  TakeSizeAndPower(start);
  // No trail, sound or effect has been started yet, so there is none to undo here.
  if (resSkill->ContainsTag(Tag::TARGET_SKILL) && !target) return false;

  // Needs the final velocity, which TakeSizeAndPower has just set, for the arrival distance.
  TakeTimes();
  DropTrail();
  // The body may still have the speed of its last use, and a skill without the SHOT tag gets no
  // new one below.
  if (body) body->velocity = {};
  bool isShot = body && resSkill->ContainsTag(Tag::SHOT);
  if (isShot && resSkill->shotTheta > 0) dir = Matrix::Placed({}, resSkill->shotTheta).Direction(dir);
  if (isShot) {
    Fly(dir);
    AddTrail();
  }
  PlayFX(resSkill->shotSound, *node);
  AddEffects();
  for (ShotSkillConditionObject& one : conditionObjects) {
    // Set both ways each time, since the last use may have had another level.
    if (one.obj) one.obj->SetActive(one.IsValid(level));
  }
  ShowVariant();
  return true;
}

Vec2 ShotSkill::StartDirection(const Start& start) {
  Vec2 towards = start.dir;
  // The target replaces the given direction first; after that the first matching tag decides:
  // random, then vertical, then horizontal.
  if (resSkill->ContainsTag(Tag::TARGET_DIRECTION) && target) {
    towards = Utility::Normalize(target->Center() - node->GlobalPosition());
  }
  if (resSkill->ContainsTag(Tag::RANDOM_DIRECTION)) {
    float half = resSkill->randomAngle * 0.017453292f;
    // No angle means anywhere on the circle. Otherwise the draw is spread evenly to both sides:
    // with a randomAngle of 30, a draw of 0.75 turns it by 0.75 * 60 - 30 = 15 degrees.
    if (half <= 0) return Towards(NextRandomFloat() * fullTurn);
    return Towards(AngleOf(towards) + (NextRandomFloat() * 2 * half - half));
  }
  if (resSkill->ContainsTag(Tag::VERTICAL_DIRECTION)) return {0, towards.y < -1e-5f ? -1.0f : 1.0f};
  if (resSkill->ContainsTag(Tag::HORIZONTAL_DIRECTION)) return {towards.x < -1e-5f ? -1.0f : 1.0f, 0};
  return Utility::Normalize(towards);
}

Vec2 ShotSkill::StartPosition(Vec2 from) {
  GameContainer* field = GameContainer::Get();
  if (resSkill->ContainsTag(Tag::MAP_RANDOM_POSITION)) {
    if (!field || !field->mapRoot) return from;
    // Separate variables fix the order: x takes the first draw and y the second. As two arguments
    // of a call their order would be unspecified.
    float x = NextRandomFloat(), y = NextRandomFloat();
    return Rect::Between(field->mapRoot->boundsMin, field->mapRoot->boundsMax).At({x, y});
  }
  if (resSkill->ContainsTag(Tag::RANDOM_POSITION)) {
    float angle = NextRandomFloat() * fullTurn, share = NextRandomFloat();
    return from + Towards(angle) * Lerp(resSkill->minRandomDistance, resSkill->maxRandomDistance, share);
  }
  const Vec3 most = resSkill->randomShotOffset;
  // An offset that is practically zero takes no draws at all. One with only z set still takes
  // both, though x and y then stay as they are.
  if (Vec2(most).LengthSquared() + most.z * most.z < 1e-10f) return from;
  float x = NextRandomFloat(), y = NextRandomFloat();
  return from + Vec2{x * 2 * most.x - most.x, y * 2 * most.y - most.y};
}

void ShotSkill::TakeSizeAndPower(const Start& start) {
  const ResourceSkill& skill = *resSkill;
  velocity = skill.velocity;
  int more = skill.addPenetrationCnt.Get(level);
  // A skill without a count of its own uses the sender's, up to the skill's maximum; one with its
  // own has no such limit. What the weapon adds comes after the limit: with a maximum of 3, a
  // sender's 4 and 1 more from the level give 3, and a weapon option of 2 makes it 5.
  penetrationCnt = skill.penetrationCnt < 1
                       ? std::min(skill.maxPenetrationCnt, more + start.sender.TUnit().penetration_cnt())
                       : skill.penetrationCnt + more;
  penetrationCnt = std::max(penetrationCnt, 1);
  float size = skill.prefabSize.Empty() ? 1 : skill.prefabSize.Get(level);

  const bool hasPenetration = skill.ContainsTag(Tag::APPLY_PENETRATION_CNT),
             hasVelocity = skill.ContainsTag(Tag::APPLY_VELOCITY), hasSize = skill.ContainsTag(Tag::APPLY_PREFAB_SIZE);
  const ResourceItem* item = start.resItem;
  if (item && options.shuriken) {
    const network::TItemShurikenOption& levels = *options.shuriken;
    // This one is a plain number to add. The other options are levels, looked up in the tables of
    // the item, and level 0 gives nothing.
    if (hasPenetration) penetrationCnt += levels.penetration_cnt();
    if (hasVelocity && levels.velocity() > 0) velocity += item->shurikenOptionVelocityDelta.Get(levels.velocity());
    if (hasSize && levels.prefab_size() > 0) size *= item->shurikenOptionPrefabSizeDelta.Get(levels.prefab_size());
  }
  if (item && item->ultimateShurikenOption && options.ultimate) {
    const network::TItemUltimateShurikenOption& levels = *options.ultimate;
    const UltimateShurikenOption& gains = *item->ultimateShurikenOption;
    if (hasPenetration && levels.penetration_cnt() > 0) {
      penetrationCnt += gains.penetrationCnt.value.Get(levels.penetration_cnt());
    }
    if (hasSize && levels.prefab_size() > 0) size *= gains.prefabSize.value.Get(levels.prefab_size());
  }
  node->SetScale(node->Scale() * size);
}

void ShotSkill::TakeTimes() {
  double now = Time().utc;
  // Three physics steps of flight and a bit, so that a fast shot can't leap over its target
  // between two steps. At a velocity of 10 and steps of 0.02 s that is 0.61.
  arrivalDistance = velocity * (3 * Time().step) + 0.01f;
  interval = InFrames(resSkill->interval);
  penetrationInterval = InFrames(resSkill->penetrationInterval);
  destroyAt = now + resSkill->time;
  nextRandomDirectionAt = now + resSkill->period;
  // 0 lies in the past, so the first hit is due at once.
  nextAttackAt = 0;
  untilDirectionIsSent = 0;
  nextAttackAtByUnitIDs.clear();
  collidingUnits.clear();
  // Update and PhysicsStep work again from here on.
  done = destroyed = false;
}

void ShotSkill::Face(Vec2 towards) {
  if (!resSkill->ContainsTag(Tag::ABSOLUTE_ROTATION)) node->SetRotation(ToDegrees(AngleOf(towards)));
}

void ShotSkill::Fly(Vec2 towards) { body->velocity = towards * velocity; }

void ShotSkill::AddTrail() {
  constexpr int most = 80;
  // Trails are only for show and take no draws, so one client may go without them while others
  // have them.
  if (playState.powerSaving || !Room::Get() || resSkill->ContainsTag(Tag::NO_TRAIL)) return;
  const network::TUnit& unit = sender->TUnit();
  // A unit that belongs to a player's unit shows the trail of that player.
  int64_t owner = unit.parent_player_id() > 0 ? unit.parent_player_id() : unit.player_id();
  const network::TPlayer* player = Room::Get()->GetRoomPlayer(owner);
  if (!player) return;
  const ResourceItem* chosen = ResourceItem::Get(player->public_().shuriken_trail_data_id());
  if (!chosen || chosen->type != ItemType::SHURIKEN_TRAIL) chosen = ResourceItem::Get(ItemIDs::DEFAULT_SHURIKEN_TRAIL);
  if (!chosen) return;
  // Only the default trail changes with an awakening; another one that the player has chosen
  // stays.
  bool isAwakened = options.shuriken && options.shuriken->awaken_options_size() > 0 &&
                    chosen->id == ItemIDs::DEFAULT_SHURIKEN_TRAIL && resSkill->awakenTrailPrefab;
  trail = TakePooled(isAwakened ? resSkill->awakenTrailPrefab : chosen->prefab, node, {}, most);
}

// The reference is emptied in the same step, so one trail is never given back twice.
void ShotSkill::DropTrail() { GiveBack(std::exchange(trail, nullptr).Get()); }

// What the skill and the buffs of its sender do to it. A buff has one of each kind.
void ShotSkill::AddEffects() {
  auto add = [this](const auto& resource, size_t most) {
    // Reversed, so that a limit keeps the entries that stand last in the data.
    auto ofSkills = std::views::reverse |
                    std::views::filter([](const auto& entry) { return entry.attachTo == EffectTarget::SKILL; }) |
                    std::views::take(most);
    for (const AddGhostTrail& entry : resource.addGhostTrails | ofSkills) {
      CustomEffectManager::AddGhostTrailToSkill(entry, *this);
    }
    for (const AddGlitter& entry : resource.addGlitters | ofSkills | std::views::take(1))  // the last one holds
      CustomEffectManager::AddGlitterToSkill(entry, *this);
  };
  add(*resSkill, PTRDIFF_MAX);
  for (const network::TBuff* buff : sender->Buffs()) {
    if (const ResourceBuff* resBuff = ResourceBuff::Get(buff->data_id())) add(*resBuff, 1);
  }
}

void ShotSkill::ShowVariant() {
  if (animatorRandomKey.empty() || animatorRandomValue < 1 || !animator) return;
  // Looks are numbered from 1: with 4 of them, a draw of 0.5 gives int(2.0) + 1 = 3. The minimum
  // catches a draw of 1, which would give 5.
  animator->Set(animatorRandomKey,
                std::min(int(NextRandomFloat() * float(animatorRandomValue)) + 1, animatorRandomValue));
}

// --- its flight

void ShotSkill::SetParameter(std::optional<Vec2> towards) {
  // Only notes the direction; FollowSender turns the body to it in the next Update.
  if (towards) dir = *towards;
}

void ShotSkill::Update() {
  if (!resSkill || destroyed) return;
  if (Time().utc > destroyAt) return SkillDone();
  if (body && resSkill->ContainsTag(Tag::PERIODIC_RANDOM_DIRECTION) && resSkill->period > 0 &&
      Time().utc > nextRandomDirectionAt) {
    // Counted from now, not from when it was due, so a long pause leads to one turn and not to
    // several in a row.
    nextRandomDirectionAt = Time().utc + resSkill->period;
    dir = Towards(NextRandomFloat() * fullTurn);
    Fly(dir);
    Face(dir);
  }
  if (body && resSkill->ContainsTag(Tag::FOLLOW_SENDER_DIRECTION)) FollowSender();
  if (resSkill->ContainsTag(Tag::ROTATE)) Turn();
  HitTouched();
}

// The player steers it with the pad; the others hear of that.
void ShotSkill::FollowSender() {
  constexpr float period = 0.15f;
  GameContainer* field = GameContainer::Get();
  if (sender && sender->isLocalPlayer && field && field->dpadController && field->dpadController->touched) {
    // Goes a share of the way each frame: a speed of 5 and 0.02 s make a tenth of what is left.
    // The clamp keeps a long frame from overshooting.
    dir += (sender->Direction() - dir) * Clamp01(resSkill->followSenderDirectionSpeed * Time().delta);
    untilDirectionIsSent -= Time().delta;
    if (untilDirectionIsSent <= 0) {
      untilDirectionIsSent = period;
      network::UnitShotSkill& turn = *field->packedUnitPackets->add_unit_shot_skills();
      turn.set_data_skill_id(SkillIDs::SYNCHRONIZATION);
      turn.set_param1(resSkill->id);
      turn.set_param2(seed);
      turn.set_dir_x(dir.x);
      turn.set_dir_y(dir.y);
      turn.set_forced(true);
    }
  }
  // Also done without any input here, as that is how a direction from SetParameter takes effect.
  Fly(dir);
  node->SetRotation(ToDegrees(AngleOf(dir)));
}

void ShotSkill::Turn() {
  constexpr float degreesPerUnit = 45;
  if (resSkill->projectileAngle != 0) {
    node->SetRotation(ToDegrees(AngleOf(dir)) + float(resSkill->projectileAngle));
  } else {
    // The spin grows with the speed: at a velocity of 8 it is 8 * 45 = 360 degrees per second. The
    // remainder keeps the angle small, so that adding to it stays precise.
    node->SetRotation(std::fmod(node->Rotation() - degreesPerUnit * velocity * Time().delta, 360.0f));
  }
}

void ShotSkill::PhysicsStep() {
  if (!resSkill || destroyed || !body) return;
  if (resSkill->ContainsTag(Tag::TARGET_SKILL)) FlyToTarget();
  // FlyToTarget may just have ended the shot, and what follows is measured from the sender. Circle
  // replaces the velocity that Track has set, and KeepDistance comes last since it corrects the
  // position itself.
  if (destroyed || !sender) return;
  if (resSkill->ContainsTag(Tag::TRACKER_SKILL)) Track();
  if (resSkill->tangentSpeed != 0) Circle();
  if (resSkill->minShotDistance > 0 || resSkill->maxShotDistance > 0) KeepDistance();
}

void ShotSkill::FlyToTarget() {
  // When the target dies or is gone, the shot still flies on to where it was last seen and ends
  // there.
  if (target && !target->IsDead()) lastTargetPosition = target->Center();
  Vec2 way = lastTargetPosition - node->GlobalPosition();
  Fly(Utility::Normalize(way));
  if (way != Vec2()) Face(dir = Utility::Normalize(way));
  if (way.Length() >= arrivalDistance) return;
  // Must come before SkillDone, after which the shot hits nobody.
  if (target) HandleAttacked(*target);
  SkillDone();
}

void ShotSkill::Track() {
  // A target that has become invalid is dropped, and the next line looks for another in the same
  // step. The reach is squared because GetClosestEnemy compares squared distances.
  if (target && target != sender && !sender->IsValidTarget(target.Get())) target = nullptr;
  if (!target) target = GetClosestEnemy(sender->AwareDistance() * sender->AwareDistance());
  if (target) lastTargetPosition = target->position;
  const Vec2 towards = Utility::Normalize(lastTargetPosition - node->GlobalPosition());
  // Exactly at its goal the shot stops, but dir keeps its last value for whatever needs a
  // direction.
  if (towards != Vec2()) dir = towards;
  Fly(towards);
}

void ShotSkill::Circle() {
  // Two velocities at right angles: for a shot at (2, 0) from the sender the tangent is (0, -1),
  // and the outward direction made from it is (1, 0). So tangentSpeed carries it around and
  // velocity carries it away.
  Vec2 way = node->GlobalPosition() - sender->Center(), tangent = Utility::Normalize({way.y, -way.x});
  if (tangent == Vec2()) return;
  body->velocity = tangent * resSkill->tangentSpeed + Vec2{-tangent.y, tangent.x} * velocity;
}

void ShotSkill::KeepDistance() {
  Vec2 center = sender->Center(), way = node->GlobalPosition() - center;
  float distance = way.Length(), allowed = distance;
  if (distance < resSkill->minShotDistance) {
    allowed = resSkill->minShotDistance;
  } else if (distance > resSkill->maxShotDistance) {
    allowed = resSkill->maxShotDistance;
  }
  // Moves it along the line from the sender: at distance 4 with a maximum of 3, way shrinks to
  // 0.75 of itself. Right on the center there is no line to follow, so it stays.
  if (distance > 0 && allowed != distance) node->SetGlobalPosition(center + way * (allowed / distance));
}
