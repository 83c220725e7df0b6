#include "engine/elements/Bar.h"

REGISTER(Bar)

namespace {

constexpr float glide = 0.35f, stayPale = 0.25f;  // seconds

Tween ShareTo(Bar* bar, Maybe<Image> image, float share, float delay) {
  if (image->share == share) return {};
  return Animate(bar, image->share, share, glide, [image](float now) { image->share = now; })
      .SetEase(Ease::OutCubic)
      .SetDelay(delay);
}

}  // namespace

void Bar::Refresh() {
  Slider::Refresh();
  levelMotion.Stop();
  paleMotion.Stop();
  float share = Share();
  if (!isShown) {
    level->share = pale->share = share;
    return;
  }
  levelMotion = ShareTo(this, level, share, 0);
  if (share > pale->share) pale->share = share;
  paleMotion = ShareTo(this, pale, share, stayPale);
}
