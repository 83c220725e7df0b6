#pragma once
#include "engine/object/Node.h"

// Fills its parent and holds screens. On its side they see a canvas of at least 1,920 by 1,080 units, as it is 1,080 by
// 1,920 upright: on a phone all that is in them is as large as there, on a tablet larger.
class ScreenLayer : public Component {
 public:
  static float Scale();  // on this screen

  void Activated() override { Place(); }
  void Resized() override { Place(); }

 private:
  void Place();
};
