/*
 * Hands its speeds to the node's Image on activation; later changes wait for the next one.
 */
#include "ui/offered/UIImageAnimator.h"

#include "engine/elements/Image.h"

REGISTER(UIImageAnimator)

void UIImageAnimator::Activated() {
  auto* image = node->Get<Image>();
  if (!image) return;
  image->tiled = true;
  image->scroll = {xSpeed, ySpeed};
}
