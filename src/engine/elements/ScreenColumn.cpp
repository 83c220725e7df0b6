#include "engine/elements/ScreenColumn.h"

#include "engine/elements/OnItsSide.h"
#include "engine/stage/Stage.h"

REGISTER(ScreenColumn)

void ScreenColumn::Place() {
  const Rect all = node->Parent()->LocalRect(), free = SeenFrom(*node->Parent(), TheScreen().SafeArea());
  const float width = isWide && LiesOnItsSide() ? smallestCanvas.y : smallestCanvas.x;
  const float beside = std::max((all.width - width) / 2, 0.0f);
  node->Stretch(std::max(beside, free.x - all.x), all.Max().y - free.Max().y,
                std::max(beside, all.Max().x - free.Max().x), free.y - all.y);
}
