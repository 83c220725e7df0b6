/*
 * Turns fingers and keys into one direction per frame. DOUpdate() first sends a released stick
 * home, then lets TakeFinger() look for a new touch, and asks the keys only when the stick points
 * nowhere. Callers read `direction` and `touched` afterwards.
 */
#include "units/DpadController.h"

#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "world/GameContainer.h"

REGISTER(DpadController)

void DpadController::Created() {
  pad = node->GetOrAdd<Pad>();
  home = node->Position();
}

void DpadController::DOUpdate() {
  constexpr float straight = 0.1f;  // so near to an axis the way goes along it; a share of the stick's reach
  // The first caller in a frame does the work; later ones find its result.
  if (std::exchange(frame, Time().frame) == Time().frame) return;
  if (IsBlocked()) return Reset();
  if (!pad->IsHeld()) GoHome();
  TakeFinger();
  Vec2 way = pad->Direction();
  // So (0.99, 0.08) becomes (0.99, 0), and (1, 0) once normalized.
  if (std::abs(way.x) <= straight) way.x = 0;
  if (std::abs(way.y) <= straight) way.y = 0;
  if (way == Vec2()) way = KeyDirection();
  direction = way.Normalized();
  touched = pad->IsHeld() || direction != Vec2();
}

bool DpadController::IsBlocked() const {
  GameContainer* field = GameContainer::Get();
  return !IsActive() || playState.movementBlocked || playState.powerSaving || GameManager::Get().IsPopupOpening() ||
         (field && field->myPlayerMovementBlocked);
}

// One that comes down beside the stick, where no other control is.
void DpadController::TakeFinger() {
  if (!touchArea) return;
  for (const Touch& touch : Touches()) {
    if (touch.phase != TouchPhase::Began || touch.touched || !touchArea->GlobalRect().Contains(touch.at)) continue;
    // Otherwise a return home still under way would pull the stick from under the finger.
    StopTweens(node);
    node->SetGlobalPosition(touch.at);
    isAway = true;
    pad->Take(touch);
  }
}

void DpadController::GoHome() {
  constexpr float seconds = 0.16f;
  // `isAway` drops at once, so one release starts one movement, not a new one each frame.
  if (std::exchange(isAway, false)) MoveTo(node, home, seconds).SetRealTime();
}

void DpadController::Reset() {
  pad->LetGo();
  touched = false;
  direction = {};
}
