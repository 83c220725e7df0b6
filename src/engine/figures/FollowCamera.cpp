/*
 * Moves a camera point towards a target, with a shake on top, and writes it into the shared
 * fieldView. The camera activated last is the one in `shown`, and Direct puts the view between its
 * `before` and `position`. PhysicsStep moves it in fixed steps; with fixedUpdate off, LateUpdate
 * does so instead and makes both places equal, so that nothing is left to blend.
 */
#include "engine/figures/FollowCamera.h"

#include <random>

#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"

REGISTER(FollowCamera)

namespace {
Ref<FollowCamera> shown;
}

void FollowCamera::Activated() {
  // Direct is static and serves whichever camera is shown, so it is registered once, by the first
  // activation.
  [[maybe_unused]] static const bool isCalled = (Every(Moment::Settle, Direct), true);
  shown = this;
  SetPosition(fieldView.center);
}

void FollowCamera::Direct() {
  if (shown && shown->IsActive()) fieldView.center = Lerp(shown->before, shown->position, PhysicsShare());
}

void FollowCamera::SetPosition(Vec2 place) { fieldView.center = position = before = place; }

Tween FollowCamera::MoveTo(Vec2 place, float seconds) {
  // With a target left, UpdatePosition would pull against the tween.
  target = nullptr;
  Vec2 from = position;
  return Animate(this, 0, 1, seconds, [this, from, place](float share) { SetPosition(Lerp(from, place, share)); });
}

Tween FollowCamera::ZoomTo(float halfHeight, float seconds) {
  return Animate(this, fieldView.halfHeight, halfHeight, seconds, [](float now) { fieldView.halfHeight = now; });
}

void FollowCamera::PhysicsStep() {
  before = position;
  if (fixedUpdate) UpdatePosition(Time().step);
}

void FollowCamera::LateUpdate() {
  constexpr float longest = 0.25f;  // after a long pause it would fly far past its target
  if (fixedUpdate) return;
  UpdatePosition(std::min(Time().delta, longest));
  SetPosition(position);
}

void FollowCamera::UpdatePosition(float seconds) {
  constexpr float farthest = 100000;
  if (!target || isPaused) return;
  // The shake is added after the limits, so it can push the view past them.
  Vec2 goal = Within(target->GlobalPosition() + targetOffset) + shakeDirection * Swing(seconds);
  if (!std::exchange(hasFollowed, true)) return SetPosition(goal);
  position = Lerp(position, goal, speed * seconds);
  position = {std::clamp(position.x, -farthest, farthest), std::clamp(position.y, -farthest, farthest)};
}

Vec2 FollowCamera::Within(Vec2 place) const {
  float height = fieldView.halfHeight, width = height * TheScreen().size.x / TheScreen().size.y;
  // Limits smaller than the view would turn the range round, which std::clamp does not allow.
  auto limit = [](float at, float from, float to) { return from < to ? std::clamp(at, from, to) : at; };
  return {limit(place.x, limits.x + width, limits.Max().x - width),
          limit(place.y, limits.y + height, limits.Max().y - height)};
}

// --- the spring that a shake sets in motion

void FollowCamera::Shake(float velocity) {
  static std::minstd_rand random;
  float angle = std::uniform_real_distribution<float>(0, 2 * std::numbers::pi_v<float>)(random);
  shakeDirection = {std::cos(angle), std::sin(angle)};
  shakeVelocity = velocity;
}

void FollowCamera::Shake2(float magnitude, float duration) {
  Shake(magnitude);
  steadySeconds = duration;
}

float FollowCamera::Swing(float seconds) {
  constexpr float rest = 0.001f, longestStep = 0.02f;  // with longer ones a stiff spring would swing ever farther
  steadySeconds -= seconds;
  float damping = steadySeconds > 0 ? 0 : cameraShakeMu;
  // Both must be small: in mid-swing the amount passes zero while the velocity is at its highest.
  if (std::abs(shakeAmount) <= rest && std::abs(shakeVelocity) <= rest) return 0;
  // 0.02 s gives 0.99 and so one step; 0.05 s gives 2.49 and so three.
  int steps = std::max(int(std::ceil(std::min(seconds, 1.0f) / longestStep - 0.01f)), 1);
  for (float step = seconds / float(steps); steps > 0; steps--) {
    shakeVelocity -= cameraShakeKappa * shakeAmount * step;
    shakeVelocity -= damping * shakeVelocity * step;
    shakeAmount += shakeVelocity * step;
  }
  return shakeAmount;
}
