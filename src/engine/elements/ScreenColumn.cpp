#include "engine/elements/ScreenColumn.h"

#include "engine/stage/Stage.h"

REGISTER(ScreenColumn)

void ScreenColumn::Place() {
  Vec2 size = TheScreen().size;
  Rect free = TheScreen().SafeArea();
  float beside = std::max((size.x - smallestCanvas.x) / 2, 0.0f);
  node->Stretch(std::max(beside, free.x + size.x / 2), size.y / 2 - free.Max().y,
                std::max(beside, size.x / 2 - free.Max().x), free.y + size.y / 2);
}
