#include "ui/layout/ScreenLayer.h"

#include "engine/stage/Stage.h"

REGISTER(ScreenLayer)

float ScreenLayer::Scale() {
  if (!TheScreen().IsLandscape()) return 1;
  const Vec2 screen = TheScreen().size;
  constexpr float leastWidth = 2275;  // so much the display's lower edge needs; a phone that unfolds is nearly square
  const float wanted = std::clamp(1 + 3 * (screen.x / screen.y - 1.6f), 1.0f, 1.5f);  // 16:10 is a tablet, 16:9 a phone
  return std::min(wanted, screen.x / leastWidth);
}

void ScreenLayer::Place() {
  const float scale = Scale(), share = 0.5f / scale;
  node->SetAnchors({0.5f - share, 0.5f - share}, {0.5f + share, 0.5f + share});
  node->SetSize({Auto, Auto});
  node->SetScale(scale);
}
