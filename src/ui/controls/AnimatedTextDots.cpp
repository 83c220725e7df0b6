#include "ui/controls/AnimatedTextDots.h"

#include "engine/frame/Routine.h"

REGISTER(AnimatedTextDots)

void AnimatedTextDots::Activated() {
  Label::Activated();
  Run(Count());
}

Routine AnimatedTextDots::Count() {
  for (int i = 0;; i = (i + 1) % (dots + 1)) {
    SetLiteralText(std::string(size_t(i), '.'));
    co_await RealSeconds(i == dots ? 0.6 : 0.3);
  }
}
