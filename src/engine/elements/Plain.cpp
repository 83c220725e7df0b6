#include "engine/elements/Plain.h"

#include "engine/draw/Shapes.h"

REGISTER(Box)
REGISTER(Arc)

void Box::Draw(Painter& painter) {
  Color32 first = tones.top * color, last = tones.bottom * color;
  DrawRectangle(painter, node->LaidRect(), sideways ? Corners(first, first, last, last) : Corners(first, last));
}

void Arc::Draw(Painter& painter) {
  Rect area = node->LaidRect();
  float radius = std::min(area.width, area.height) / 2, inner = thickness > 0 ? std::max(radius - thickness, 0.0f) : 0;
  DrawArc(painter, area.Center(), inner, radius, start, turn * Clamp01(share), tones.bottom * color, tones.top * color);
}
