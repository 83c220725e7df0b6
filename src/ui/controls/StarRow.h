#pragma once
// Stars, for a quality, a tier or a result:
//   <StarRow name="Stars" count="3" of="5"/>        stars->SetMarks(3);   stars->SetMarks(2, 3);
// Without `of` only those that are won are seen. starSize="28" makes them smaller.
#include "engine/elements/Image.h"

class StarRow : public Component {
  FIELDS(Component, count, of, starSize, enabledSprite, disabledSprite)
 public:
  void SetMarks(int count) { SetMarks(count, of); }
  void SetMarks(int count, int of);

  void Created() override { SetMarks(count); }

 private:
  int count = 0, of = 0;
  float starSize = 48;
  const Picture *enabledSprite = nullptr, *disabledSprite = nullptr;
};
