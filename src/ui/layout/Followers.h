#pragma once
// Backgrounds that follow what they belong to.
#include "engine/controls/ScrollRectEx.h"

// Grows or shrinks until it just covers its parent, and keeps its shape.
class LayoutCoverParent : public Component {
  FIELDS(Component, least, upwards)
 public:
  float least = 0;      // 1: it only grows, where it would leave a bare edge
  bool upwards = true;  // false: only from side to side

  void Follow() override;
};

// Moves with the content of a scrolled view, but slower or faster, so that it seems to lie deeper.
class UIScrollFollower : public Component {
  FIELDS(Component, rectContent, speed, multiplySizeValue)
 public:
  Ref<Node> rectContent;
  float speed = 1;
  Vec2 multiplySizeValue;  // its size as a multiple of the content's; 0 keeps its own

  void Follow() override;
};

class UIScrollRectEx2 : public ScrollRectEx {
  FIELDS(ScrollRectEx)
};

// Moves so that the middle of `target` and all that is shown below it lies on its own anchor.
class CenterPivotFitter : public Component {
  FIELDS(Component, target)
 public:
  Maybe<Node> target;

  void Follow() override;
};
