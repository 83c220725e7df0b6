#include "ui/layout/ScreenLayer.h"

#include "engine/stage/Stage.h"

REGISTER(ScreenLayer)

float ScreenLayer::Scale() {
  constexpr float largest = 1.5f, leastWidth = 2275;  // canvas units, as on a phone of 16:9
  return TheScreen().IsLandscape() ? std::min(largest, TheScreen().size.x / leastWidth) : 1;
}

void ScreenLayer::Place() {
  const float scale = Scale(), share = 0.5f / scale;
  node->SetAnchors({0.5f - share, 0.5f - share}, {0.5f + share, 0.5f + share});
  node->SetSize({Auto, Auto});
  node->SetScale(scale);
}
