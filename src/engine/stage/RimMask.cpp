#include "engine/stage/RimMask.h"

REGISTER(RimMask)
REGISTER(Uncut)

Rect RimMask::Bounds() const {
  const Rect whole = node->LaidRect();
  return {whole.x, whole.y + rim, whole.width, std::max(whole.height - 2 * rim, 0.0f)};
}

void RimMask::Draw(Painter& painter) {
  const Rect area = Bounds();
  Vertex* vertices = painter.Quads(0, 1);
  constexpr Vec2 corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  for (int i = 0; i < 4; i++) vertices[i] = {area.At(corners[i]), corners[i], {}};
}
