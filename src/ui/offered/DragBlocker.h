#pragma once
#include "engine/input/TouchHandler.h"
#include "engine/object/Node.h"

// Drags that begin here scroll nothing.
class DragBlocker : public Component, public TouchHandler {
 public:
  bool TakesDrag(const Touch& touch, bool isLeftOver) override { return true; }
};
