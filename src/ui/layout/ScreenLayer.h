#pragma once
#include "engine/object/Node.h"

// Fills its parent and holds screens. While a phone lies on its side they see a canvas 1,080 units high, as it is 1,080
// wide upright: all that is in them is as large as there. A tablet shows them as they are upright.
class ScreenLayer : public Component {
 public:
  static float Scale();  // on this screen

  void Activated() override { Place(); }
  void Resized() override { Place(); }

 private:
  void Place();
};
