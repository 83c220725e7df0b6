#include "engine/stage/Drawable.h"

REGISTER(Mask)

bool Drawable::IsHit(Vec2 point) const {
  Rect area = node->LaidRect();
  return point.x >= area.x - touchPadding.left && point.x < area.Max().x + touchPadding.right &&
         point.y >= area.y - touchPadding.bottom && point.y < area.Max().y + touchPadding.top;
}

void Mask::Draw(Painter& painter) {
  Rect area = node->LaidRect(), uv = picture ? picture->uv : Rect{0, 0, 1, 1};
  Vertex* vertices = painter.Quads(picture ? picture->texture : 0, 1);
  constexpr Vec2 corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  for (int i = 0; i < 4; i++) vertices[i] = {area.At(corners[i]), uv.At(corners[i]), {}};
}

void Lift(Node* node, Layer layer, int order) {
  node->layer = layer;
  node->order = order;
  node->isLifted = true;
}
