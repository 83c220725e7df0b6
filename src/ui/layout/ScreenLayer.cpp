#include "ui/layout/ScreenLayer.h"

#include "engine/stage/Stage.h"

REGISTER(ScreenLayer)

void ScreenLayer::Place() {
  const float scale = TheScreen().IsLandscape() ? landscapeScale : 1, share = 0.5f / scale;
  node->SetAnchors({0.5f - share, 0.5f - share}, {0.5f + share, 0.5f + share});
  node->SetSize({Auto, Auto});
  node->SetScale(scale);
}
