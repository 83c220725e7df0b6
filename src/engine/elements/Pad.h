#pragma once
#include "engine/frame/Tween.h"
#include "engine/input/TouchHandler.h"
#include "engine/object/Event.h"
#include "engine/object/Node.h"

// A stick for the thumb: the knob follows the finger up to the edge.
class Pad : public Component, public TouchHandler {
  FIELDS(Component, knob, reach, moved)
 public:
  Ref<Node> knob;
  float reach = 100;  // how far the knob goes, units
  Event<> moved;      // also when it is let go

  Vec2 Direction() const { return direction; }  // of length 0 to 1
  bool IsHeld() const { return isHeld; }
  void Take(const Touch& touch);  // a finger that came down elsewhere

  bool TakesPress() const override { return true; }
  void OnPress(const Touch& touch) override { Take(touch); }
  void OnDrag(const Touch& touch) override { Point(touch.at); }
  void OnEndDrag(const Touch& touch) override;

 private:
  void Point(Vec2 finger);

  Vec2 direction;
  bool isHeld = false;
  Tween back;
};
