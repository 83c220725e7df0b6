// Where units are that others move. The server tells where each was, how fast and when; that is shown a tenth of a
// second later, so that the next news mostly comes in time. Until then the unit goes on as it went.
#include "core/Clock.h"
#include "data/ResourceUnit.h"
#include "engine/frame/Time.h"
#include "engine/physics/Body.h"
#include "net/messages/field.pb.h"
#include "net/records/Units.h"
#include "shell/Sounds.h"
#include "units/MovableUnit.h"
#include "units/body/UnitSkin.h"

constexpr float farthestWalk = 2;  // units; farther it jumps

void MovableUnit::HandleUnitMove(const network::UnitMove& move) {
  unitMove = {.valid = true,
              .fixPosition = move.fix_position(),
              .state = move.state(),
              .pos = {move.pos_x(), move.pos_y()},
              .velocity = {move.vel_x(), move.vel_y()},
              .direction = {move.dir_x(), move.dir_y()},
              .timestamp = move.timestamp()};
}

void MovableUnit::Update() {
  if (unitMove.valid) ProcessUnitMove(std::exchange(unitMove, {}));
  if (!isLocalPlayer) UpdateRemoteInput(Time().delta);
  unitSkin->SetDirection(direction);
  if (UnitSkinTarget* aiming = unitSkin->rotateTarget.Get()) {
    aiming->node->SetRotation(ToDegrees(std::atan2(direction.y, std::abs(direction.x))));
  }
  if (nextIdleSoundAt > 0 && nextIdleSoundAt < Time().utc) {
    PlayFX(resUnit->idleSound, *node);
    SetNextIdleSound();
  }
}

void MovableUnit::ProcessUnitMove(const NetworkState& move) {
  if (move.timestamp < networkState.timestamp) return;
  if (move.fixPosition) {
    ClearState(move.pos, move.direction);
    SetState(move.state);
  } else if (!isLocalPlayer) {
    networkState = move;
    velocity = move.velocity;
    SetDirection(move.direction);
    HandleStateChanged();  // its steps follow its speed
  }
}

void MovableUnit::UpdateRemoteInput(float seconds) {
  constexpr double delay = 0.1, longestGuess = 0.5;
  if (!networkState.valid) return;
  const NetworkState& last = networkState;
  float since = float(std::clamp(edgeClock.ServerTime() - last.timestamp - delay, -delay, longestGuess));
  if (since >= 0) {
    position = last.pos + last.velocity * since;
  } else if (Distance(last.pos, position) > farthestWalk) {
    position = last.pos;
  } else {
    position = Lerp(position, last.pos, Clamp01(Ratio(seconds, seconds - since)));
  }
  SetState(last.state);
  node->SetPosition(position);
}

void MovableUnit::ClearState(Vec2 place, Vec2 towards) {
  networkState.valid = false;
  position = place;
  node->SetPosition(place);
  SetDirection(towards);
}

// --- where it looks

void MovableUnit::SetDirection(Vec2 towards) {
  direction = towards;
  if (direction.x < 0 || direction.x > 0) isLeft = direction.x < 0;
}

Vec2 MovableUnit::NormalizeDirection(Vec2 towards) {
  constexpr float none = 1e-5f;
  const float length = towards.Length();
  return length < none ? Vec2{1, 0} : towards / length;
}

void MovableUnit::Look(Vec2 towards) {
  SetDirection(NormalizeDirection(towards));
  unitSkin->SetDirection(direction);
}

void MovableUnit::LookAt(Core::Direction side) {
  if (side != Core::Direction::NONE) Look({side == Core::Direction::LEFT ? -1.0f : 1.0f, 0});
}

// --- what it does

void MovableUnit::SetState(int flags, bool handleStateChanged, bool forceStateChanged) {
  const bool isOther = std::exchange(state, flags) != flags;
  if (forceStateChanged || (isOther && handleStateChanged)) HandleStateChanged();
}

void MovableUnit::HandleStateChanged() {
  constexpr float usualSpeed = 5;  // of players, for which their steps are drawn
  if (IsDead()) return;
  unitSkin->SetUnitStateAnimation(state, UnitType() == Type::PLAYER ? tunit->move_speed() / usualSpeed : 1);
  if (HasState(UnitState::RUNNING)) unitSkin->SetDirection(direction);
}
