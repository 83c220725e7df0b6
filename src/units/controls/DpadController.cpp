#include "units/controls/DpadController.h"

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "world/GameContainer.h"

REGISTER(DpadController)

namespace {

// Sideways wins where the way is diagonal.
Vec2 NearestAxis(Vec2 way) {
  return (std::abs(way.x) >= std::abs(way.y) ? Vec2{way.x, 0} : Vec2{0, way.y}).Normalized();
}

}  // namespace

void DpadController::Created() {
  home = node->Position();
  if (button) reach = 0;
  Show();
}

// --- the finger

void DpadController::OnPress(const Touch& touch) {
  float distance = FromMiddle(touch).Length();
  bool isNear = (checkInRectTransform || distance < inTouchRange) && (!button || distance < maxDistance);
  if (IsHeld() || !isNear) return;
  finger = lastFinger = FromMiddle(touch);
  Take(touch);
}

void DpadController::OnDrag(const Touch& touch) {
  Pad::OnDrag(touch);
  finger = FromMiddle(touch);
  if (button && finger.Length() >= maxDistance) Reset();
}

void DpadController::OnEndDrag(const Touch& touch) {
  Pad::OnEndDrag(touch);
  isLifted = true;
}

Vec2 DpadController::FromMiddle(const Touch& touch) const {
  return node->GlobalMatrix().Inverse() * touch.at - node->LocalRect().Center();
}

// --- each frame

void DpadController::DOUpdate() {
  if (std::exchange(frame, Time().frame) == Time().frame) return;
  if (IsBlocked()) return Reset();
  if (!IsHeld()) JumpToFinger();
  oldTouched = touched;
  if (std::exchange(isLifted, false) || IsHeld())
    ReadFinger();
  else
    ReadKeys();
  touched |= alwaysTouched;
  Show();
}

bool DpadController::IsBlocked() const {
  GameContainer* field = GameContainer::Get();
  return !IsActive() || playState.movementBlocked || playState.powerSaving || GameManager::Get().IsPopupOpening() ||
         (field && field->myPlayerMovementBlocked);
}

// One that comes down beside the stick, where no other control is.
void DpadController::JumpToFinger() {
  GoHome();
  if (!touchArea) return;
  for (const Touch& touch : Touches()) {
    if (touch.phase != TouchPhase::Began || touch.touched || !touchArea->GlobalRect().Contains(touch.at)) continue;
    StopTweens(node);
    node->SetGlobalPosition(node->GlobalPosition() + touch.at - node->GlobalRect().Center());
    isAway = true;
    return OnPress(touch);
  }
}

void DpadController::GoHome() {
  constexpr float seconds = 0.16f;
  if (std::exchange(isAway, false)) MoveTo(node, home, seconds).SetRealTime();
}

void DpadController::ReadFinger() {
  constexpr float straight = 0.05f, fullStrength = 0.25f;  // shares of maxDistance and of inTouchRange
  const float distance = finger.Length(), deadZone = button ? 0 : maxDistance * straight;
  touched = !skipInput;
  isInTouchRange = distance < inTouchRange;
  direction = Vec2{std::abs(finger.x) > deadZone ? finger.x : 0, std::abs(finger.y) > deadZone ? finger.y : 0};
  direction = direction.Normalized();
  quadDirection = NearestAxis(finger);
  sizeDirection = direction * Clamp01(Ratio(distance, inTouchRange * fullStrength));
  diff = finger - std::exchange(lastFinger, finger);
}

void DpadController::ReadKeys() {
  skipInput = isInTouchRange = false;
  direction = sizeDirection = button ? Vec2() : KeyDirection().Normalized();
  quadDirection = NearestAxis(direction);
  touched = direction != Vec2();
  diff = {};
}

void DpadController::Show() {
  if (button) imgButton->SetPicture(touched ? spriteDown : spriteNormal);
  if (!showOnlyWhenTouched) return;
  node->opacity = touched ? 1 : 0;
  node->touchable = touched;
}

void DpadController::Reset() {
  LetGo();
  GoHome();
  touched = oldTouched = isLifted = isInTouchRange = false;
  direction = quadDirection = sizeDirection = diff = {};
  Show();
}
