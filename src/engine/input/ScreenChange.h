#pragma once
// A press means what lies under the finger, unless that has come there since the finger's last one. Then a second tap
// within 0.28 s still means what the first one did, and clicks nothing else; and who taps on pays and destroys nothing
// that he has had less than 1.5 s to read.
#include "engine/base/Math.h"
#include "engine/object/Component.h"

struct Touch;

void WatchTaps();  // UpdateInput calls it

// True while a press there would click nothing.
bool IsTooEarlyAt(Vec2 place);
bool CameTooEarly(const Touch& touch);

// One lies over what fingers hold: their presses and drags end.
void ScreenHasOpened();

// The same nodes stand for something else now, such as a button for the opposite or a row for the next friend: neither
// the fingers on them nor the next quick tap meant that.
void MeansAnother(const Ref<Node>& node);

// Beside what takes presses only to close something.
class OnlyCloses : public Component {};

// Beside what pays or destroys at once, such as the Yes of a question.
class Agrees : public Component {
 public:
  void Activated() override;
  double since = 0;
};

// Beside what covers a screen until an answer comes: taps still mean what lies below.
class OnlyWaits : public Component {};
