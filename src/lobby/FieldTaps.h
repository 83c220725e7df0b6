#pragma once
#include "engine/input/Input.h"

class MovableUnit;

// Short taps on the field: a mark shows where. Players open their menu, and who has missions in town shows them.
class FieldTaps {
 public:
  void Update();  // each frame

  double lastTouchAt = 0;  // anywhere on the screen; Time().utc, 0 before the first

 private:
  static void Tap(const Touch& touch);
  static bool Open(const MovableUnit& unit);  // false when there is nothing to say about it

  double firstSeen = 0;  // the real time of the frame that showed the finger
};
