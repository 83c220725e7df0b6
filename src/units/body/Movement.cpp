// Where units are that others move. The server tells where each was, how fast and when; that is shown a tenth of a
// second later, so that the next news mostly comes in time. Until then the unit goes on as it went.
#include "core/Clock.h"
#include "data/ResourceUnit.h"
#include "engine/frame/Time.h"
#include "engine/physics/Body.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "shell/Sounds.h"
#include "units/MovableUnit.h"
#include "units/body/UnitSkin.h"

namespace {
constexpr float farthestWalk = 2;  // units; farther it jumps
}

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
  UpdatePosition(Time().delta);
  unitSkin->SetDirection(direction);
  if (Node* aiming = unitSkin->Target(UnitSkinPosition::ROTATE)) {
    aiming->SetRotation(ToDegrees(std::atan2(direction.y, std::abs(direction.x))));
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
  }
}

void MovableUnit::UpdatePosition(float seconds) {
  constexpr double delay = 0.1, longestGuess = 0.5;
  if (!networkState.valid) return;
  const NetworkState& last = networkState;
  float since = float(std::clamp(edgeClock.Time() - last.timestamp - delay, -delay, longestGuess));
  Vec2 before = position;
  if (since >= 0) {
    position = last.pos + last.velocity * since;
  } else if (Distance(last.pos, position) > farthestWalk) {
    position = last.pos;
  } else {
    position = Lerp(position, last.pos, Clamp01(Ratio(seconds, seconds - since)));
  }
  bool hasArrived = since >= 0, walks = last.state & UnitState::RUNNING;
  if (hasArrived || walks) SetState(last.state);
  Show(position - before, seconds);
}

// News that come too late would make it jump. Instead, what is seen catches up.
void MovableUnit::Show(Vec2 step, float seconds) {
  constexpr float catchingUp = 10;  // the share of the lag that goes in a second
  float length = step.Length(), longest = 1.5f * std::max(tunit->move_speed(), velocity.Length()) * seconds;
  if (length > longest) lag -= step * (1 - longest / length);
  lag = length > farthestWalk || lag.Length() > farthestWalk ? Vec2() : lag * std::exp(-catchingUp * seconds);
  node->SetPosition(position + lag);
}

void MovableUnit::ClearState(Vec2 place, Vec2 towards) {
  networkState.valid = false;
  position = place;
  lag = {};
  node->SetPosition(place);
  SetDirection(towards);
  unitSkin->SetDirection(towards, true);
}

// --- where it looks

void MovableUnit::SetDirection(Vec2 towards) {
  direction = towards;
  if (direction.x != 0) isLeft = direction.x < 0;
}

void MovableUnit::Look(Vec2 towards) {
  SetDirection(towards == Vec2() ? Vec2{1, 0} : towards.Normalized());
  unitSkin->SetDirection(direction);
}

void MovableUnit::LookAt(LookDirection side) {
  if (side != LookDirection::NONE) Look({side == LookDirection::LEFT ? -1.0f : 1.0f, 0});
}

// --- what it does

void MovableUnit::SetState(int flags) {
  if (std::exchange(state, flags) != flags) HandleStateChanged();
}

void MovableUnit::HandleStateChanged() {
  constexpr float usualSpeed = 5;  // of players, for which their steps are drawn
  if (IsDead()) return;
  unitSkin->SetUnitStateAnimation(state, UnitType() == Type::PLAYER ? tunit->move_speed() / usualSpeed : 1);
}
