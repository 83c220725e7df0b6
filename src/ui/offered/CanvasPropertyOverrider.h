#pragma once
#include "engine/object/Node.h"

// Keeps its node, which fills the canvas, out of what the phone's camera and rounded corners cover.
class CanvasPropertyOverrider : public Component {
  FIELDS(Component, isSafeCanvas, reverse, onlyTop, onlyBottom, onlyPortrait, onlyLandscape)
 public:
  bool isSafeCanvas = true;
  bool reverse = false;                             // outwards, as far as it would have gone inwards
  bool onlyTop = false, onlyBottom = false;         // the other corner stays where it is
  bool onlyPortrait = true, onlyLandscape = false;  // in which of them it does so

  void Created() override { ApplySafeArea(); }
  void LateUpdate() override { ApplySafeArea(); }

 private:
  void ApplySafeArea();
  Rect GetSafeArea() const;  // pixels
};
