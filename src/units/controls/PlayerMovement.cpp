// How the player's own unit moves: once in each physics step it asks where to go, goes there, and reports it.
#include "core/Clock.h"
#include "core/Geometry.h"
#include "data/ResourceBuff.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "net/Client.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/Room.h"

void MyPlayerUnit::PhysicsStep() {
  GameContainer* field = GameContainer::Get();
  if (!field || !Room::Get()) return;
  if (field->myPlayerMovementBlocked) {
    velocity = body->velocity = {};
  } else {
    if (field->observeTargetUnitID == 0 || field->observeTargetUnitID == ID())
      UpdateInput();
    else
      ClearUnitState();  // who watches another one would run on the spot
    UpdateMove();
    syncTimer -= Time().step;
    if (HasMoveToReport()) SendUnitMove();
  }
  UseSkillsByItself();
  CheckOverlap();
}

// --- where to go

void MyPlayerUnit::UpdateInput() {
  GameContainer* field = GameContainer::Get();
  DpadController* dpad = field ? field->dpadController.Get() : nullptr;
  if (dpad) dpad->DOUpdate();
  Vec2 way;
  if (dpad && dpad->touched) {
    way = dpad->direction != Vec2() ? dpad->direction : KeyDirection().Normalized();
  } else if (AutoModeEnabled()) {
    return UpdateAutoMove();
  }
  if (way == Vec2()) return StopMove();
  Move(way);
  manuallyMoved = true;
}

void MyPlayerUnit::Move(Vec2 towards) {
  if (IsDead() || moveTarget || TUnit().move_speed() <= 0) return;
  if (towards.LengthSquared() < 1e-10f) return StopMove();
  if (IsReversed()) towards = -towards;
  Look(towards);
  if (edgeClock.ServerTime() < moveDisabledUntil || HasBuffByTag(Tag::ROOT)) return;
  moveVector = direction * TUnit().move_speed();
  moved = true;
  AddState(UnitState::RUNNING);
}

bool MyPlayerUnit::IsReversed() const {
  return std::ranges::any_of(TUnit().buffs().buffs(), [](const network::TBuff& buff) {
    const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
    return edgeClock.ServerTime() < buff.until_at() && data && data->ContainsTag(Tag::PLAYER_MOVEMENT_REVERSAL);
  });
}

void MyPlayerUnit::StopMove(bool clearTarget) {
  if (clearTarget) moveTarget = nullptr;
  moveVector = {};
  RemoveState(UnitState::RUNNING);
}

void MyPlayerUnit::DisableMove(float seconds) {
  if (seconds <= 0) return;
  StopMove();
  moveDisabledUntil = std::max(moveDisabledUntil, edgeClock.ServerTime() + seconds);
}

void MyPlayerUnit::HandleKnockbacked(const network::UnitKnockbacked& push) {
  double now = edgeClock.ServerTime(), left = std::max(knockbackUntil - now, 0.0) * knockback.Length();
  if (left > push.distance()) return;
  knockback = Vec2{push.dir_x(), push.dir_y()} * Ratio(push.distance(), push.duration());
  knockbackUntil = now + push.duration();
}

// --- going there

void MyPlayerUnit::UpdateMove() {
  if (moveTarget) {
    moveVector = Utility::Normalize({moveTarget->GlobalPosition().x - position.x, 0}) * TUnit().move_speed();
  }
  if (IsDead()) moveVector = {};
  bool isPushed = !IsDead() && edgeClock.ServerTime() < knockbackUntil && !HasBuffByTag(Tag::ROOT);
  if (isPushed) moveVector += knockback;
  SlideAlongWalls();
  // By itself it walks on at full speed. What is left of a way straight into a wall is none.
  if (!isPushed && !manuallyMoved) moveVector = Utility::Normalize(moveVector) * TUnit().move_speed();
  if (moveTarget && !IsDead()) Look(moveVector);
  velocity = body->velocity = std::exchange(moveVector, {});
}

void MyPlayerUnit::SlideAlongWalls() {
  collided = false;
  for (Vec2 normal : body->Normals()) {
    float into = Dot(moveVector, normal);
    if (into >= 0) continue;
    collided = true;
    moveVector -= normal * into;
  }
}

// The body moves in steps; it is drawn on the way between two of them.
void MyPlayerUnit::Update() {
  MovableUnit::Update();
  moved = manuallyMoved = false;
  position = body->Position();
  if (IsValidTarget(target.Get())) lastTargetPosition = target->position;
}

// --- telling the server

void MyPlayerUnit::HandleStateChanged() {
  MovableUnit::HandleStateChanged();
  if (state != sentState) syncTimer = -1;
}

bool MyPlayerUnit::HasMoveToReport() const {
  auto differ = [](Vec2 a, Vec2 b) { return (a - b).LengthSquared() >= 1e-10f; };
  bool isOther = differ(velocity, sentVelocity) || differ(direction, sentDirection) || state != sentState;
  return isOther || syncTimer < 0;
}

void MyPlayerUnit::SendUnitMove(bool fixPosition) {
  constexpr float period = 0.25f;
  syncTimer = std::clamp(syncTimer + period, 0.0f, period);
  sentVelocity = velocity;
  sentDirection = direction;
  sentState = state;
  Vec2 place = body->Position();
  network::UnitMove move;
  move.set_unit_id(id);
  move.set_state(state);
  move.set_pos_x(place.x);
  move.set_pos_y(place.y);
  move.set_vel_x(velocity.x);
  move.set_vel_y(velocity.y);
  move.set_dir_x(direction.x);
  move.set_dir_y(direction.y);
  move.set_fix_position(fixPosition);
  EdgeClient::Get().SendPacket(move);
}

void MyPlayerUnit::CheckOverlap() {
  GameContainer* field = GameContainer::Get();
  const ResourceMap* map = Room::Get() ? Room::Get()->Map() : nullptr;
  int skill = field && map ? map->enemyOverlapSkillID : 0;
  float ownRange = AttackRange();
  if (skill == 0 || ownRange <= 0) return;
  for (MovableUnit* unit : field->Units()) {
    if (unit->UnitType() != Type::PET || IsAllyWith(unit) || Time().utc < unit->nextOverlapAt) continue;
    if (Distance(Center(), unit->Center()) >= ownRange + unit->AttackRange()) continue;
    unit->nextOverlapAt = Time().utc + TUnit().attack_interval();
    network::UnitAttacked& touch = *field->packedUnitPackets->add_unit_attacks();
    touch.set_attacker_id(ID());
    touch.set_target_id(unit->ID());
    touch.set_data_skill_id(skill);
    touch.set_pos_x(position.x);
    touch.set_pos_y(position.y);
  }
}
