/*
 * Puts the localized text of a key into the label on its own node when it is created, then fits a
 * second node to the label's wished width, height or both.
 */
#include "ui/offered/UITranslator.h"

#include "core/Localization.h"
#include "engine/elements/Label.h"

REGISTER(UITranslator)

void UITranslator::Created() {
  auto* label = node->Get<Label>();
  if (std::exchange(isStarted, true) || !label) return;
  label->SetText(L(key));
  Fit();
}

void UITranslator::Fit() {
  auto* label = node->Get<Label>();
  if (!label || !traSetTarget || !(shouldTraceWidth || shouldTraceHeight)) return;
  Vec2 size = traSetTarget->Size();
  const float width = label->WishWidth().preferred;
  if (shouldTraceWidth) size.x = width + additionalSize.x;
  // A label that wraps is measured at its node's width, any other at its wished width.
  if (shouldTraceHeight) size.y = label->WishHeight(label->wrap ? node->Width() : width).preferred + additionalSize.y;
  if (maxTargetSize.x >= 0 && maxTargetSize.y >= 0)
    size = {std::min(size.x, maxTargetSize.x), std::min(size.y, maxTargetSize.y)};
  traSetTarget->SetSize(size);
}
