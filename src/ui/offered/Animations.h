#pragma once
#include "engine/figures/Clips.h"
#include "engine/figures/SkeletonPlayer.h"

namespace Utility {

// Plays one of the clips, as long as `behaviour` lives. `onEnd` hears when it has run once, when another one has taken
// its place, and when there is no such clip; at speed 0 nothing plays.
RoutineHandle PlayForward(Clips& animator, Component* behaviour, std::string_view stateName, float speed = 1,
                          std::function<void()> onEnd = {});
RoutineHandle PlayBackward(Clips& animator, Component* behaviour, std::string_view stateName, float speed = 1,
                           std::function<void()> onEnd = {});

// The same without a look at what plays: it is over at 99 % of whatever that is.
void PlayAndThen(Component* behaviour, Clips& animator, std::string_view stateName,
                 std::function<void()> callback = {});

// Unless it plays already. With `resetAfterAnimation` the track gives the body back after one pass, and with
// `setAnimationName` the figure keeps to this motion when it comes again.
void PlaySkeletonAnimation(SkeletonPlayer& skeleton, int trackIndex, std::string_view animationName, bool loop,
                           bool resetAfterAnimation, bool setAnimationName = false, float timeScale = 1);

}  // namespace Utility
