#pragma once
#include "engine/object/Node.h"

// Fills its parent and holds screens. While the phone lies on its side all of them are half as large again, so that
// eyes and thumbs find what is in them: they see a canvas 1,280 units high. A tablet's side is higher: there they see
// the same width as on a phone, and more height.
class ScreenLayer : public Component {
 public:
  static float Scale();  // on this screen

  void Activated() override { Place(); }
  void Resized() override { Place(); }

 private:
  void Place();
};
