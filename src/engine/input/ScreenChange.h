#pragma once
#include <optional>

#include "engine/base/Math.h"
#include "engine/frame/Time.h"

// While a screen comes or goes nothing is clicked: who taps then has aimed at what was there before. So it is where a
// button comes to do the opposite, such as to take off what it has put on.
inline std::optional<FrameTime> screenChanged;

inline bool isChangeForeseen = false;  // the player knows what lies below

inline void ScreenHasChanged() {
  screenChanged = Time();
  isChangeForeseen = false;
}
inline bool HasScreenJustChanged() {
  constexpr double opening = 0.25;  // seconds, and until the first picture that shows it
  return screenChanged && (Time().real < screenChanged->real + opening || Time().frame <= screenChanged->frame + 1);
}

// Who taps on and on in one place, such as through somebody's words, notices later than that, and has still aimed at
// what was there before.
bool IsTooEarlyAt(Vec2 place);

// One lies over what fingers hold: their presses and drags end.
void ScreenHasOpened();

// What the player asked for has taken a row off a list: neither a second tap nor a finger that is down by now was meant
// for the row that moves up.
void RowsHaveMoved();
