#pragma once
// Backgrounds that follow what they belong to.
#include "engine/object/Node.h"

// Grows or shrinks until it just covers its parent, and keeps its shape.
class LayoutCoverParent : public Component {
 public:
  void Follow() override;
};

// Moves with the content of a scrolled view, but slower or faster, so that it seems to lie deeper.
class UIScrollFollower : public Component {
  FIELDS(Component, rectContent, speed)
 public:
  Ref<Node> rectContent;
  float speed = 0.5f;

  void Follow() override { node->SetY(rectContent ? rectContent->Position().y * speed : 0); }
};
