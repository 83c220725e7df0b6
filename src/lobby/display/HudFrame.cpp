#include "lobby/display/HudFrame.h"

#include "engine/stage/Stage.h"

REGISTER(HudFrame)

void HudFrame::Place() {
  constexpr float landscapeScale = 1.5f;
  float scale = TheScreen().IsLandscape() ? landscapeScale : 1;
  Rect free = TheScreen().SafeArea();
  node->SetAnchor({0.5f, 0.5f});
  node->SetPivot({0.5f, 0.5f});
  node->SetPosition(free.Center());
  node->SetScale({scale, scale});
  node->SetSize(Vec2{free.width, free.height} / scale);
}
