#include "lobby/display/HudFrame.h"

#include "engine/stage/Stage.h"

REGISTER(HudFrame)

// Its own size is fixed, so nothing tells it that the phone was turned.
void HudFrame::LateUpdate() {
  if (TheScreen().SafeArea() != free) Place();
}

void HudFrame::Place() {
  constexpr float landscapeScale = 1.5f;
  float scale = TheScreen().IsLandscape() ? landscapeScale : 1;
  free = TheScreen().SafeArea();
  node->SetAnchor({0.5f, 0.5f});
  node->SetPivot({0.5f, 0.5f});
  node->SetPosition(free.Center());
  node->SetScale({scale, scale});
  node->SetSize(Vec2{free.width, free.height} / scale);
}
