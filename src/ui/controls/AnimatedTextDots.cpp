/*
 * Run from each activation, a routine writes zero to `dots` points in turn, resting longer on the
 * full row.
 */
#include "ui/controls/AnimatedTextDots.h"

#include "engine/frame/Routine.h"

REGISTER(AnimatedTextDots)

void AnimatedTextDots::Activated() {
  Label::Activated();
  Run(Count());
}

void AnimatedTextDots::Started() {
  align = TextAlign::Left;
  verticalAlign = TextAnchor::Middle;
  node->LayoutChanged();
}

void AnimatedTextDots::Follow() {
  if (!parent) return;
  // Words 200 wide and a node 40 wide give 120, measured from the middle of the words' label.
  const Vec2 behind{(parent->WishWidth().preferred + node->Width()) / 2, 0};
  node->SetGlobalPosition(parent->node->GlobalMatrix() * (parent->node->LaidRect().Center() + behind));
}

Routine AnimatedTextDots::Count() {
  for (int i = 0;; i = (i + 1) % (dots + 1)) {
    SetLiteralText(std::string(size_t(i), '.'));
    co_await RealSeconds(i == dots ? 0.6 : 0.3);
  }
}
