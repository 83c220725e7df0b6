#include "engine/frame/Ease.h"

#include <cmath>
#include <numbers>

#include "engine/base/Math.h"

namespace {

constexpr float pi = std::numbers::pi_v<float>;

// The eases come in threes: In is given by a curve, Out is that curve turned round, InOut is half of each.
using Curve = float (*)(float);

float Back(float t) { return t * t * (2.70158f * t - 1.70158f); }
float Elastic(float t) {
  return t <= 0 ? 0 : t >= 1 ? 1 : -std::exp2(10 * t - 10) * std::sin((t * 10 - 10.75f) * (2 * pi / 3));
}
float Bounce(float t) {
  t = 1 - t;
  constexpr float n = 7.5625f, d = 2.75f;
  if (t < 1 / d) return 1 - n * t * t;
  if (t < 2 / d) return t -= 1.5f / d, 1 - n * t * t - 0.75f;
  if (t < 2.5f / d) return t -= 2.25f / d, 1 - n * t * t - 0.9375f;
  return t -= 2.625f / d, 1 - n * t * t - 0.984375f;
}

constexpr Curve curves[] = {
    [](float t) { return 1 - std::cos(t * pi / 2); },
    [](float t) { return t * t; },
    [](float t) { return t * t * t; },
    [](float t) { return t * t * t * t; },
    [](float t) { return t * t * t * t * t; },
    [](float t) { return t <= 0 ? 0 : std::exp2(10 * t - 10); },
    [](float t) { return 1 - std::sqrt(std::max(0.0f, 1 - t * t)); },
    Back,
    Elastic,
    Bounce,
};

// Back and forth three times, ending where it began.
float Flash(float t) { return std::abs(std::sin(t * 3 * pi)); }

}  // namespace

float Eased(Ease ease, float time) {
  float t = Clamp01(time);
  if (ease == Ease::Linear) return t;
  if (ease == Ease::Flash) return Flash(t);
  if (ease == Ease::InFlash) return Flash(t) * t;
  if (ease == Ease::OutFlash) return Flash(t) * (1 - t);
  int index = int(ease) - int(Ease::InSine);
  Curve curve = curves[index / 3];
  switch (index % 3) {
    case 0:
      return curve(t);
    case 1:
      return 1 - curve(1 - t);
    default:
      return t < 0.5f ? curve(2 * t) / 2 : 1 - curve(2 - 2 * t) / 2;
  }
}
