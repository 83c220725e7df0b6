#pragma once
// A tap clicks what lies under the finger, unless that has only just come there:
// - A second tap in the same place within 0.28 s clicks nothing that has come there since the first one. Who taps on so
//   quickly then only closes windows, one each 0.55 s.
// - Who taps on there less quickly, each time within 0.55 s, clicks no price and no Yes in its first 1.5 s.
// - Who has paused clicks nothing there in its first 0.15 s, and no price and no Yes anywhere in its first 0.24 s. One
//   that his last tap elsewhere may have brought is clicked after 0.15 s.
#include "engine/base/Math.h"
#include "engine/object/Component.h"

struct Touch;

void WatchTaps();  // UpdateInput calls it

// True while a press there would click nothing.
bool IsTooEarlyAt(Vec2 place);
bool CameTooEarly(const Touch& touch);

// One lies over what fingers hold: their presses and drags end.
void ScreenHasOpened();

// Perhaps by itself: nobody expects the prices that it uncovers.
void ScreenHasClosed();

// The same nodes stand for something else now, such as a button for the opposite or a row for the next friend: neither
// the fingers on them nor the next quick tap meant that.
void MeansAnother(const Ref<Node>& node);

// Beside what takes presses only to close something, such as the OK of what one has to read.
class OnlyCloses : public Component {};

// Beside what asks nothing more and can't simply be undone: it pays, uses up, gives away, leaves, or answers Yes.
class Agrees : public Component {
 public:
  void Activated() override;
  double since = 0;
};

// Beside what covers a screen until an answer comes: taps still mean what lies below.
class OnlyWaits : public Component {};
