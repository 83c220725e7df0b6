#include "lobby/display/HudFrame.h"

#include "engine/base/Guard.h"
#include "engine/elements/OnItsSide.h"
#include "engine/stage/Stage.h"

REGISTER(HudFrame)

// Its own size is fixed, so nothing tells it that the phone was turned. The layer of screens follows a turn later.
void HudFrame::LateUpdate() {
  if (TheScreen().SafeArea() != free || node->Parent()->Size() != room) Place();
}

// On its side a phone shows the display half as large again, and one that is nearly square a little smaller.
static float ScaleOnItsSide() {
  if (!LiesOnItsSide()) return 1;
  constexpr float leastWidth = 2400;  // for stick, menu and skills beside each other
  const Vec2 screen = TheScreen().size;
  const float ofPhone =
      std::clamp(1 + 3 * (screen.x / screen.y - 1.6f), 1.0f, 1.5f);  // 16:10 is a tablet, 16:9 a phone
  return std::min(ofPhone, screen.x / leastWidth);
}

void HudFrame::Place() {
  free = TheScreen().SafeArea();
  room = node->Parent()->Size();
  const Rect seen = SeenFrom(*node->Parent(), free);
  const float scale = ScaleOnItsSide() * Ratio(seen.width, free.width);
  node->SetAnchor({0.5f, 0.5f});
  node->SetPivot({0.5f, 0.5f});
  node->SetPosition(seen.Center());
  node->SetScale({scale, scale});
  node->SetSize(seen.Size() / scale);
}
