/*
 * Turns the screen's insets into anchors for the node, at creation and again in each late update,
 * so a turned phone is followed.
 */
#include "ui/offered/CanvasPropertyOverrider.h"

#include "engine/stage/Stage.h"

REGISTER(CanvasPropertyOverrider)

void CanvasPropertyOverrider::ApplySafeArea() {
  if (!isSafeCanvas) return;
  const Rect safe = GetSafeArea();
  const Vec2 all = TheScreen().pixels;
  auto share = [&](Vec2 corner) { return Vec2{corner.x / all.x, corner.y / all.y}; };
  const Vec2 min = onlyTop ? node->AnchorMin() : share(safe.Min());
  const Vec2 max = onlyBottom ? node->AnchorMax() : share(safe.Max());
  // Runs each frame, so anchors are set only when they differ.
  if (min != node->AnchorMin() || max != node->AnchorMax()) node->SetAnchors(min, max);
}

Rect CanvasPropertyOverrider::GetSafeArea() const {
  const Vec2 all = TheScreen().pixels;
  // In an orientation that isn't chosen the whole screen counts, which takes the anchors back to 0
  // and 1.
  if (!(TheScreen().IsLandscape() ? onlyLandscape : onlyPortrait)) return {0, 0, all.x, all.y};
  const Borders& insets = TheScreen().insets;
  const Rect safe{insets.left, insets.bottom, all.x - insets.left - insets.right, all.y - insets.top - insets.bottom};
  const Vec2 covered = all - safe.Size();
  return reverse ? Rect{safe.x - covered.x, safe.y - covered.y, all.x + covered.x, safe.height + 2 * covered.y} : safe;
}
