/*
 * Shows a node's content on a larger or smaller canvas, while the node itself still fills its
 * parent.
 */
#include "ui/layout/ScreenLayer.h"

#include "engine/elements/OnItsSide.h"
#include "engine/stage/Stage.h"

REGISTER(ScreenLayer)

float ScreenLayer::Scale() {
  const Vec2 all = TheScreen().size;
  return LiesOnItsSide() ? std::min(all.x / smallestCanvas.y, all.y / smallestCanvas.x) : 1;
}

void ScreenLayer::Place() {
  // At a scale of 0.5 the share is 1: anchors from -0.5 to 1.5 span twice the parent, which the
  // scale halves again.
  const float scale = Scale(), share = 0.5f / scale;
  node->SetAnchors({0.5f - share, 0.5f - share}, {0.5f + share, 0.5f + share});
  node->SetSize({Auto, Auto});
  node->SetScale(scale);
}
