#pragma once
// A press means what its finger has seen: nothing that came less than 0.25 s ago. Who has just tapped in that place
// needs 0.35 s to notice that something else lies there, and 0.6 s if he taps on and on or would agree to something.
// Who taps on and on agrees to nothing before he pauses.
#include "engine/base/Math.h"
#include "engine/object/Component.h"

struct Touch;

void WatchTaps();  // UpdateInput calls it

// True while a press there would click nothing.
bool IsTooEarlyAt(Vec2 place);
bool CameTooEarly(const Touch& touch);

// One comes or goes, and for that moment nothing is clicked.
void ScreenHasChanged();

// One lies over what fingers hold: their presses and drags end.
void ScreenHasOpened();

// The same nodes stand for something else now, such as a button for the opposite or a row for the next friend: neither
// the fingers on them nor the next quick tap meant that.
void MeansAnother(const Ref<Node>& node);

// Beside what takes presses only to close something.
class OnlyCloses : public Component {};

// Beside the Yes of a question, also of a whole window, such as the one that skips raids, and beside what pays at once
// for more of the same.
class Agrees : public Component {};

// Beside what covers a screen until an answer comes: taps still mean what lies below.
class OnlyWaits : public Component {};
