#pragma once
#include "engine/object/Node.h"

// Keeps its node between what the phone's camera and rounded corners cover. What stands in it is placed from its edges.
// While the screen is wider than high, all of it is larger, so that thumbs find it.
class HudFrame : public Component {
 public:
  void Activated() override { Place(); }
  void LateUpdate() override;

 private:
  void Place();

  Rect free;  // of the screen, when it was placed
  Vec2 room;  // of its parent, then
};
