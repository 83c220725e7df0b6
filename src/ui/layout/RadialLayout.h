#pragma once
#include "engine/object/Layout.h"

// Children on a circle around the middle, counter-clockwise. Angles are degrees; 0 is to the right.
class RadialLayout : public LayoutPart {
  FIELDS(LayoutPart, distance, startAngle, minAngle, maxAngle, applyRotationToChildren, OnlyLayoutVisible,
         rotationOffset)
 public:
  float distance = 200;
  float startAngle = 90;
  float minAngle = 0, maxAngle = 360;   // the part of the circle that they share
  bool applyRotationToChildren = true;  // outwards, and by this much more
  float rotationOffset = 0;
  bool OnlyLayoutVisible = true;  // else hidden ones keep their place

  bool Arranges() const override { return true; }
  void Arrange() override;
};
