/*
 * Starts clips and skeleton motions and reports their end. The clip functions hand a coroutine to
 * the behaviour, which starts the clip, waits two frames, then polls until it is over and calls
 * back. Skeleton motions start at once, without a routine or callback.
 */
#include "ui/offered/Animations.h"

#include <cmath>

namespace {

Routine Play(Ref<Clips> animator, std::string name, float speed, std::function<void()> onEnd) {
  // Ends the routine before anything starts, so `onEnd` is not called either.
  if (speed == 0 || std::isnan(speed)) co_return;
  animator->Play(name, speed);
  co_await Frames{2};
  // The animator may be gone by now, so it is tested first; its loss ends the wait and `onEnd`
  // still runs.
  co_await Until{[animator, name] { return !animator || !animator->IsPlaying(name) || animator->Passes() >= 1; }};
  if (onEnd) onEnd();
}

Routine PlayTo99(Ref<Clips> animator, std::string name, std::function<void()> callback) {
  animator->Play(name);
  co_await Frames{2};
  // Asks for no name, so a clip that replaces this one prolongs the wait.
  co_await Until{[animator] { return !animator || !animator->IsPlaying() || animator->Passes() >= 0.99f; }};
  if (callback) callback();
}

}  // namespace

RoutineHandle Utility::PlayForward(Clips& animator, Component* behaviour, std::string_view stateName, float speed,
                                   std::function<void()> onEnd) {
  return behaviour->Run(Play(&animator, std::string(stateName), speed, std::move(onEnd)));
}

RoutineHandle Utility::PlayBackward(Clips& animator, Component* behaviour, std::string_view stateName, float speed,
                                    std::function<void()> onEnd) {
  return PlayForward(animator, behaviour, stateName, -speed, std::move(onEnd));
}

void Utility::PlayAndThen(Component* behaviour, Clips& animator, std::string_view stateName,
                          std::function<void()> callback) {
  behaviour->Run(PlayTo99(&animator, std::string(stateName), std::move(callback)));
}

void Utility::PlaySkeletonAnimation(SkeletonPlayer& skeleton, int trackIndex, std::string_view animationName, bool loop,
                                    bool resetAfterAnimation, bool setAnimationName, float timeScale) {
  const Motion* motion = skeleton.Data() ? skeleton.Data()->FindMotion(animationName) : nullptr;
  if (!motion || !skeleton.IsActive()) return;
  // With the motion already playing at 1, a wish for 1.05 changes nothing, while 1.2 starts it
  // again.
  if (skeleton.Playing() == motion->name && std::abs(skeleton.speed - timeScale) < 0.1f) return;
  if (setAnimationName) skeleton.motion = animationName;
  skeleton.Play(trackIndex, animationName, loop, timeScale);
  if (!loop && resetAfterAnimation) skeleton.QueueBlendOut(trackIndex);
}
