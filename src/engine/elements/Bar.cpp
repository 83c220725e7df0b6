#include "engine/elements/Bar.h"

REGISTER(Bar)

constexpr float stayPale = 0.25f;  // seconds

static Tween ShareTo(Bar* bar, Maybe<Image> image, float share, float delay) {
  if (image->share == share) return {};
  return Animate(bar, image->share, share, bar->glide, [image](float now) { image->share = now; })
      .SetEase(bar->ease)
      .SetDelay(delay);
}

void Bar::Jump(float to) {
  Set(to);
  levelMotion.Finish();
  paleMotion.Finish();
}

void Bar::Refresh() {
  Slider::Refresh();
  levelMotion.Stop();
  paleMotion.Stop();
  float share = Share();
  if (Time().frame <= shownIn) {
    level->share = pale->share = share;
    return;
  }
  if (dropsAtOnce && share < level->share) level->share = share;
  if (share > pale->share || (dropsAtOnce && share > level->share)) pale->share = share;
  levelMotion = ShareTo(this, level, share, 0);
  paleMotion = ShareTo(this, pale, share, dropsAtOnce ? 0 : stayPale);
}
