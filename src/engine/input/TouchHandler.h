#pragma once
// Fingers on nodes.
//
// A press belongs to the nearest node, from the touched one upwards, on which somebody takes it, and ends exactly once:
// released, or because the component was hidden, disabled or destroyed, let go, or lost the finger to a drag. A finger
// that moves too far for a tap becomes a drag, which is offered upwards in the same way.
#include "engine/input/Input.h"

class Component;

// What a component inherits besides Component to hear of fingers at and below its node. One finger at a time: another
// that presses the same node changes nothing.
class TouchHandler {
 public:
  virtual ~TouchHandler() = default;

  virtual bool TakesPress() const { return false; }
  virtual void OnPress(const Touch& touch) {}
  virtual void OnCross(const Touch& touch) {}  // it left the place where it pressed, or came back: see isInside
  virtual void OnRelease(const Touch& touch, bool inside) {}
  virtual void OnClick(const Touch& touch) {}        // after all have heard OnRelease: inside, and nobody dragged
  virtual bool KeepsPress() const { return false; }  // when somebody else drags the finger

  // Every finger that comes down, also one that others take. Who makes it a drag at once keeps it from pressing
  // anything.
  virtual void OnMayDrag(const Touch& touch) {}
  // `isLeftOver`: nobody wanted the drag the way it goes.
  virtual bool TakesDrag(const Touch& touch, bool isLeftOver) { return false; }
  virtual void OnBeginDrag(const Touch& touch) {}
  virtual void OnDrag(const Touch& touch) {}
  virtual void OnEndDrag(const Touch& touch) {}

  // The mouse wheel; up and to the right count positive. False hands it on upwards.
  virtual bool OnWheel(Vec2 steps) { return false; }
};

// Makes it a drag of `taker` from now on, whoever else has the finger.
void TakeDrag(const Touch& touch, Component* taker);

// Neither the node nor one above it keeps its controls from reacting.
bool IsInteractable(const Node& node);

// UpdateInput calls these.
void FollowTouch(Touch& touch);
void TurnWheel(Vec2 steps);
