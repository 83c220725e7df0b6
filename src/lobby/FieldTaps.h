#pragma once
#include <vector>

#include "engine/input/Input.h"
#include "engine/physics/PhysicsWorld.h"

class MovableUnit;

// Short taps of the first finger on the field: a mark shows where. Players open their menu, and who has missions in
// town shows them.
class FieldTaps {
 public:
  void Update();  // each frame

  double lastTouchAt = 0;  // of that finger, anywhere on the screen; Time().utc, 0 before the first

 private:
  void Tap(const Touch& touch) const;
  static bool Open(const MovableUnit& unit);  // false when there is nothing to say about it

  double firstSeen = 0;             // the real time of the frame that showed the finger
  std::vector<FoundShape> pressed;  // what it came down on
};
