#pragma once
#include "units/controls/FieldButtons.h"

// The part of the display that the play container drives. It hands its elements over at the start.
class FieldControls : public Component {
  FIELDS(Component, goAutoModeIndicator, goAutoModeAutoDistance, goBlockAutoMode, rectRadar, prefabRadarTarget)
  ACTIONS(ToggleAutoMode)
 public:
  Maybe<Node> goAutoModeIndicator, goAutoModeAutoDistance, goBlockAutoMode;
  Maybe<Node> rectRadar, prefabRadarTarget;

  void ToggleAutoMode();
  void Started() override;
};
