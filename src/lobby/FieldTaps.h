#pragma once
#include <map>

#include "engine/input/Input.h"
#include "world/FieldLayers.h"

class MovableUnit;

// Short taps on the field: a mark shows where. Players open their menu; in town people and signs answer from afar.
class FieldTaps {
 public:
  void Update();  // each frame

  double lastTouchAt = 0;  // anywhere on the screen; Time().utc, 0 before the first

 private:
  static void Tap(const Touch& touch);
  static void TapInTown(const Touch& touch);
  static bool OpenAt(const Touch& touch, FieldLayer layer);
  static bool Open(const MovableUnit& unit);  // false when there is nothing to say about it

  std::map<int, double> firstSeen;  // by finger: the real time of the frame that showed it
};
