#include "engine/elements/ScreenColumn.h"

#include "engine/elements/OnItsSide.h"
#include "engine/stage/Stage.h"

REGISTER(ScreenColumn)

// A phone that is turned over has its camera at the other end of a screen as large as before.
void ScreenColumn::LateUpdate() {
  if (TheScreen().SafeArea() != free) Place();
}

void ScreenColumn::Place() {
  free = TheScreen().SafeArea();
  const Rect all = node->Parent()->LocalRect(), seen = SeenFrom(*node->Parent(), free);
  const float width = isWide && LiesOnItsSide() ? smallestCanvas.y : smallestCanvas.x;
  const float beside = std::max((all.width - width) / 2, 0.0f);
  node->Stretch(std::max(beside, seen.x - all.x), all.Max().y - seen.Max().y,
                std::max(beside, all.Max().x - seen.Max().x), seen.y - all.y);
}
