#pragma once
#include "engine/object/Node.h"

// Keeps its node in the column of screens: 1080 wide in the middle, between what the phone's camera and rounded corners
// cover. For a direct child of what fills the canvas.
class ScreenColumn : public Component {
  FIELDS(Component, isWide)
 public:
  bool isWide = false;  // 16:9 while a phone lies on its side

  void Activated() override { Place(); }
  void Resized() override { Place(); }
  void LateUpdate() override;

 private:
  void Place();

  Rect free;  // of the screen, when it was placed
};
