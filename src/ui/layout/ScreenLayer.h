#pragma once
#include "engine/object/Node.h"

// Fills its parent and holds screens. While the phone lies on its side all of them are half as large again, so that
// eyes and thumbs find what is in them: they see a canvas 1,280 units high. A tablet is large enough to show them
// as they are upright.
class ScreenLayer : public Component {
 public:
  static float Scale();  // on this screen

  void Activated() override { Place(); }
  void Resized() override { Place(); }

 private:
  void Place();
};
