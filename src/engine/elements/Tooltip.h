#pragma once
#include "engine/object/Node.h"

// Stands below what it explains, or above it where there is more room, and points at it.
class Tooltip : public Component {
  FIELDS(Component, target, arrow, distance)
 public:
  Maybe<Node> target;
  Maybe<Node> arrow;  // the picture points down
  float distance = 24;

  void Follow() override;

 private:
  void PointAt(Vec2 canvasPoint, bool up);
};
