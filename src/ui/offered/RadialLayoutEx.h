#pragma once
#include "engine/object/Layout.h"

// Children on a circle, counter-clockwise. Angles are degrees; 0 is to the right.
class RadialLayoutEx : public LayoutPart {
  FIELDS(LayoutPart, fDistance, MinAngle, MaxAngle, StartAngle, OnlyLayoutVisible, applyRotationToChildren,
         rotationOffset, fitCenterWithPivot)
 public:
  float fDistance = 200;               // the radius
  float MinAngle = 0, MaxAngle = 360;  // the part of the circle that they share
  float StartAngle = 90;
  bool OnlyLayoutVisible = true;        // else hidden ones keep their place
  bool applyRotationToChildren = true;  // outwards, and by this much more
  float rotationOffset = 0;
  bool fitCenterWithPivot = true;  // around the node's middle, else around its pivot

  bool Arranges() const override { return true; }
  void Arrange() override;
  void Activated() override { node->LayoutChanged(); }
  void Deactivated() override { node->LayoutChanged(); }
};
