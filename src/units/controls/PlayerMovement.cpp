#include "units/controls/PlayerMovement.h"

#include "core/Clock.h"
#include "core/Geometry.h"
#include "data/ResourceBuff.h"
#include "data/ResourceMap.h"
#include "engine/frame/Time.h"
#include "engine/physics/Body.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"

void PlayerMovement::Move(Vec2 towards) {
  if (IsDead() || moveTarget || TUnit().move_speed() <= 0) return;
  if (towards.LengthSquared() < 1e-10f) return StopMove();
  if (IsReversed()) towards = -towards;
  Look(towards);
  if (edgeClock.ServerTime() < moveDisabledUntil || HasBuffByTag(Tag::ROOT)) return;
  moveVector = direction * TUnit().move_speed();
  moved = true;
  AddState(UnitState::RUNNING);
}

bool PlayerMovement::IsReversed() const {
  return std::ranges::any_of(TUnit().buffs().buffs(), [](const network::TBuff& buff) {
    const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
    return edgeClock.ServerTime() < buff.until_at() && data && data->ContainsTag(Tag::PLAYER_MOVEMENT_REVERSAL);
  });
}

void PlayerMovement::StopMove(bool clearTarget) {
  if (clearTarget) moveTarget = nullptr;
  moveVector = {};
  RemoveState(UnitState::RUNNING);
}

void PlayerMovement::DisableMove(float seconds) {
  if (seconds <= 0) return;
  StopMove();
  moveDisabledUntil = std::max(moveDisabledUntil, edgeClock.ServerTime() + seconds);
}

void PlayerMovement::HandleKnockbacked(const network::UnitKnockbacked& push) {
  double now = edgeClock.ServerTime(), left = std::max(knockbackUntil - now, 0.0) * knockback.Length();
  if (left > push.distance()) return;
  knockback = Vec2{push.dir_x(), push.dir_y()} * Ratio(push.distance(), push.duration());
  knockbackUntil = now + push.duration();
}

// --- going there

void PlayerMovement::UpdateMove() {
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

void PlayerMovement::SlideAlongWalls() {
  collided = false;
  for (Vec2 normal : body->Normals()) {
    float into = Dot(moveVector, normal);
    if (into >= 0) continue;
    collided = true;
    moveVector -= normal * into;
  }
}

// The body moves in steps; it is drawn on the way between two of them.
void PlayerMovement::Update() {
  MovableUnit::Update();
  moved = manuallyMoved = false;
  position = body->Position();
  if (IsValidTarget(target.Get())) lastTargetPosition = target->position;
}

// --- telling the server

void PlayerMovement::HandleStateChanged() {
  MovableUnit::HandleStateChanged();
  if (state != sentState) syncTimer = -1;
}

void PlayerMovement::ReportMove() {
  syncTimer -= Time().step;
  auto differ = [](Vec2 a, Vec2 b) { return (a - b).LengthSquared() >= 1e-10f; };
  bool isOther = differ(velocity, sentVelocity) || differ(direction, sentDirection) || state != sentState;
  if (isOther || syncTimer < 0) SendUnitMove();
}

void PlayerMovement::SendUnitMove(bool fixPosition) {
  constexpr float period = 0.25f;
  syncTimer = std::clamp(syncTimer + period, 0.0f, period);
  sentVelocity = velocity;
  sentDirection = direction;
  sentState = state;
  Vec2 place = body->Position();
  network::UnitMove move;
  move.set_unit_id(ID());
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
