#include "ui/layout/ScreenLayer.h"

#include "engine/stage/Stage.h"

REGISTER(ScreenLayer)

float ScreenLayer::Scale() { return TheScreen().IsLow() ? TheScreen().size.y / smallestCanvas.x : 1; }

void ScreenLayer::Place() {
  const float scale = Scale(), share = 0.5f / scale;
  node->SetAnchors({0.5f - share, 0.5f - share}, {0.5f + share, 0.5f + share});
  node->SetSize({Auto, Auto});
  node->SetScale(scale);
}
