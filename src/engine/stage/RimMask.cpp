#include "engine/stage/RimMask.h"

#include "engine/draw/Shapes.h"

REGISTER(RimMask)
REGISTER(Uncut)

Rect RimMask::Bounds() const {
  const Rect whole = node->LaidRect();
  return {whole.x, whole.y + rim, whole.width, std::max(whole.height - 2 * rim, 0.0f)};
}

void RimMask::Draw(Painter& painter) { DrawRectangle(painter, Bounds(), Color()); }
