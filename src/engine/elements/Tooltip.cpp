/*
 * Puts a node below or above its target, within the screen's safe area, then slides its arrow
 * towards the target's middle. Heights are compared in the parent's space, where y grows upwards.
 */
#include "engine/elements/Tooltip.h"

#include "engine/stage/Stage.h"

REGISTER(Tooltip)

constexpr float arrowCovered = 6;  // reaches into the frame

void Tooltip::Follow() {
  if (!target) return;
  const Node& parent = *node->Parent();
  Rect explained = SeenFrom(parent, target->GlobalRect()), screen = SeenFrom(parent, TheScreen().SafeArea());
  float height = node->Height(), below = explained.y - distance - height, above = explained.Max().y + distance;
  // Screen 0 to 1000, target 100 to 200, height 150, distance 24: below is -74 and there is more
  // room above, so bottom becomes 224.
  bool isBelow = below >= screen.y || explained.y - screen.y > screen.Max().y - explained.Max().y;
  // The inner max keeps the clamp's bounds in order when the tooltip is taller than the screen.
  float bottom = std::clamp(isBelow ? below : above, screen.y, std::max(screen.Max().y - height, screen.y));
  const float place = bottom + height * node->Pivot().y, now = (node->LocalMatrix().origin).y;
  if (std::abs(place - now) > 0.01f) node->SetY(node->Position().y + place - now);
  PointAt(target->GlobalRect().Center(), isBelow);
}

void Tooltip::PointAt(Vec2 canvasPoint, bool up) {
  Rect area = node->LocalRect();
  float x = (node->GlobalMatrix().Inverse() * canvasPoint).x - area.Center().x;
  float most = std::max(area.width / 2 - 2 * arrow->Width(), 0.0f);
  arrow->SetAnchor({0.5f, up ? 1.0f : 0.0f});
  arrow->SetScale({1, up ? -1.0f : 1.0f});
  float away = arrow->Height() / 2 - arrowCovered;
  arrow->SetPosition({std::clamp(x, -most, most), up ? away : -away});
}
