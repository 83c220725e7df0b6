#include "lobby/display/HudFrame.h"

#include "engine/stage/Stage.h"
#include "ui/layout/ScreenLayer.h"

REGISTER(HudFrame)

// Its own size is fixed, so nothing tells it that the phone was turned. The layer of screens follows a turn later.
void HudFrame::LateUpdate() {
  if (TheScreen().SafeArea() != free || node->Parent()->Size() != room) Place();
}

void HudFrame::Place() {
  free = TheScreen().SafeArea();
  room = node->Parent()->Size();
  const Rect seen = SeenFrom(*node->Parent(), free);
  const float scale = ScreenLayer::Scale() * Ratio(seen.width, free.width);  // screens are larger already
  node->SetAnchor({0.5f, 0.5f});
  node->SetPivot({0.5f, 0.5f});
  node->SetPosition(seen.Center());
  node->SetScale({scale, scale});
  node->SetSize(seen.Size() / scale);
}
