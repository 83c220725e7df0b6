#pragma once
// A press means what its finger has seen.
#include <optional>

#include "engine/base/Math.h"
#include "engine/frame/Time.h"
#include "engine/object/Component.h"

struct Touch;

// While a screen comes or goes nothing is clicked: who taps then has aimed at what was there before.
inline std::optional<FrameTime> screenChanged;

inline void ScreenHasChanged() { screenChanged = Time(); }
inline bool HasScreenJustChanged() {
  constexpr double opening = 0.25;  // seconds, and until the first picture that shows it
  return screenChanged && (Time().real < screenChanged->real + opening || Time().frame <= screenChanged->frame + 1);
}

// One lies over what fingers hold: their presses and drags end.
void ScreenHasOpened();

// Who taps on in one place, such as through somebody's words, means what lay there before, until he can have noticed
// that something else does. True while a press there would click nothing.
bool IsTooEarlyAt(Vec2 place);
bool CameTooEarly(const Touch& touch);

// The same nodes stand for something else now, such as a button for the opposite or a row for the next friend: neither
// the fingers on them nor the next quick tap meant that.
void MeansAnother(const Ref<Node>& node);

// Beside what takes presses only to close something.
class OnlyCloses : public Component {};

// Beside what covers a screen until an answer comes: taps still mean what lies below.
class OnlyWaits : public Component {};
