#pragma once
// On a sheet whose contents scroll: they go at its rim, and the sheet itself is seen whole.
//
//   <Surface RimMask.rim="14"><Image picture="paper" anchor="fill" Uncut=""/>...</Surface>
#include "engine/stage/Drawable.h"

class RimMask : public Mask {
  FIELDS(Mask, rim)
 public:
  float rim = 0;  // above and below

  Rect Bounds() const override;
  bool IsHit(Vec2 point) const override { return Bounds().Contains(point); }
  void Draw(Painter& painter) override;
};

// The masks of its parent don't hold for it.
class Uncut : public Component {
  FIELDS(Component)
};
