#pragma once
// Stars, for a quality, a tier or a result:
//   <StarRow name="Stars" count="3" of="5"/>        stars->Show(3);   stars->Show(2, 3);
// Without `of` only those that are won are seen. starSize="28" makes them smaller.
#include "engine/elements/Image.h"

class StarRow : public Component {
  FIELDS(Component, count, of, starSize, enabledSprite, disabledSprite)
 public:
  void Show(int count) { Show(count, of); }
  void Show(int count, int of);

  void Created() override { Show(count); }

 private:
  int count = 0, of = 0;
  float starSize = 48;
  const Picture *enabledSprite = nullptr, *disabledSprite = nullptr;
};
