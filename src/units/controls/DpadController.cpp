#include "units/controls/DpadController.h"

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"
#include "engine/input/ScreenChange.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "world/GameContainer.h"

REGISTER(DpadController)

// In whole degrees: 360 is to the right, 90 is up.
static int AngleOf(Vec2 way) {
  const int clockwise = int(ToDegrees(std::atan2(-way.y, way.x)));
  return clockwise >= 0 ? 360 - clockwise : -clockwise;
}

static Vec2 QuadDirection(int angle) {
  if (angle > 45 && angle <= 135) return {0, 1};
  if (angle > 135 && angle <= 225) return {-1, 0};
  return angle > 225 && angle < 315 ? Vec2{0, -1} : Vec2{1, 0};
}

void DpadController::OnPress(const Touch& touch) {
  pressedBy = touch.finger;
  pressedAt = touch.since;
  TakeDrag(touch, this);
}

// --- each frame

void DpadController::UpdateAll() {
  for (DpadController* pad : Scene()->AllInChildren<DpadController>()) pad->DOUpdate();
}

void DpadController::DOUpdate() {
  if (std::exchange(frame, Time().frame) == Time().frame) return;
  oldTouched = std::exchange(touched, false);
  quadDirection = {};
  if (IsBlocked()) return Reset();
  MoveToPress();
  if (FollowFinger())
    touched = !skipInput;
  else
    ReadKeys();
  if (button) imgButton->SetPicture(touched ? spriteDown : spriteNormal);
  touched |= alwaysTouched;
  Show();
}

bool DpadController::IsBlocked() const {
  GameContainer* field = GameContainer::Get();
  return !IsActive() || playState.movementBlocked || playState.powerSaving || GameManager::Get().IsPopupOpening() ||
         (field && field->myPlayerMovementBlocked);
}

// Where a finger comes down on the field, it stands from now on, unless another one steers. One that came too early may
// have tapped on what was there before, until it goes somewhere.
void DpadController::MoveToPress() {
  if (!touchAreaTransform) return;
  auto begins = [this](const Touch& touch) {
    const bool isFollowed = touch.finger == pressedBy && touch.since == pressedAt;
    const bool isMeant = CameTooEarly(touch) ? touch.dragStart != touch.start : touch.phase == TouchPhase::Began;
    const bool isOnField = touch.touched == Ref<Node>();  // and on no window that is gone by now
    return isMeant && !isFollowed && isOnField && touchAreaTransform->GlobalRect().Contains(touch.start);
  };
  auto touch = std::ranges::find_if(Touches(), begins);
  if (touch == Touches().end()) return;
  const Touch* steering = FindTouch(lastPointerID);
  if (steering && steering->IsDown() && steering->finger != touch->finger) return;
  node->SetGlobalPosition(node->GlobalPosition() + touch->start - node->GlobalRect().Center());
  OnPress(*touch);
}

// One that is lifted counts once more.
bool DpadController::FollowFinger() {
  const Touch* touch = pressedBy >= 0 ? FindTouch(pressedBy) : nullptr;
  return touch && touch->since == pressedAt && HandleTouchMove(touch->finger, touch->at);
}

bool DpadController::HandleTouchMove(int pointerID, Vec2 position) {
  constexpr float farthest = 76.5f;                        // of the knob, units
  constexpr float straight = 0.05f, fullStrength = 0.25f;  // shares of maxDistance and of inTouchRange
  const bool isTaken = lastPointerID < 0 ? TouchUtility::IsTouching(pointerID) : pointerID != lastPointerID;
  if (!IsActive() || isTaken) return false;
  const Vec2 place = node->GlobalMatrix().Inverse() * position;
  Vec2 way = place - node->LocalRect().Center();
  const float distance = way.Length(), size = node->Scale().x, range = inTouchRange * size;
  const bool isNear = checkInRectTransform ? node->LocalRect().Contains(place) : distance < range;
  if ((!oldTouched && !isNear) || (button && distance >= maxDistance * size)) return false;

  const int angle = AngleOf(way);
  const float radians = ToRadians(float(angle)), knob = button ? 0 : std::min(distance, farthest);
  rtBall->SetPosition(Vec2{std::cos(radians), std::sin(radians)} * knob);
  const float deadZone = button ? 0 : maxDistance * straight;
  if (std::abs(way.x) <= deadZone) way.x = 0;
  if (std::abs(way.y) <= deadZone) way.y = 0;
  direction = way.Normalized();
  quadDirection = QuadDirection(angle);
  sizeDirection = direction * Clamp01(Ratio(distance, range * fullStrength));
  isInTouchRange = distance < range;
  diff = oldTouched ? way - lastPt : Vec2();
  lastPt = way;
  lastPointerID = pointerID;
  if (button || isInTouchRange) TouchUtility::HandleTouchBegin(pointerID);
  return touched = true;
}

void DpadController::ReadKeys() {
  constexpr float back = 10, there = 2;  // the share of the knob's way in a second, and the square of what is left
  const bool wasTouched = oldTouched;
  Reset();
  oldTouched = wasTouched;
  skipInput = false;
  direction = sizeDirection = {};
  const Vec2 ball = rtBall->Position();
  if (ball.LengthSquared() >= there) rtBall->SetPosition(ball * (1 - Clamp01(Time().delta * back)));
  if (button) return;
  const Vec2 keys = KeyDirection();
  quadDirection = keys.x != 0 ? Vec2{keys.x, 0} : Vec2{0, keys.y};
  touched = quadDirection != Vec2();
}

void DpadController::Show() {
  if (!showOnlyWhenTouched) return;
  node->opacity = touched ? 1 : 0;
  node->touchable = touched;
}

void DpadController::Reset() {
  touched = oldTouched = isInTouchRange = false;
  diff = {};
  if (lastPointerID >= 0) TouchUtility::HandleTouchEnd(std::exchange(lastPointerID, -1));
  Show();
}
