#include "units/effects/DamageSkin.h"

#include <fmt/format.h>

#include "core/NumberTexts.h"
#include "core/Random.h"
#include "engine/stage/Stage.h"

REGISTER(DamageSkin)

// Each digit stands a little above or below the line, but no two neighbours below it. Groups follow each other closely.
static std::string Unsteady(std::string_view number, float most) {
  std::string text;
  float before = 0;
  for (char letter : number) {
    if (letter == ' ') continue;
    if (letter < '0' || letter > '9') {
      text += letter;
      continue;
    }
    float rise = Utility::RandomRange(-most, most);
    before = rise < 0 && before < 0 ? -rise : rise;
    fmt::format_to(std::back_inserter(text), "<voffset={:.2f}>{}</voffset>", before, letter);
  }
  return text;
}

void DamageSkin::Initialize(int64_t damage, bool isCriticalHit, int limit) {
  constexpr float unsteadiness = 0.05f * CanvasUnitsPerWorldUnit;
  isCritical = isCriticalHit && damage > 0 && txtCritical;
  txtNormal->node->SetActive(!isCritical);
  txtCritical->node->SetActive(isCritical);
  Label& text = Shown();
  if (damage <= 0) return text.SetText("Damage_Miss");
  text.SetText(Unsteady(Utility::ToUnitString(damage, limit), unsteadiness));
}

float DamageSkin::Height() const {
  float height = Shown().font.units;
  for (Node* part = Shown().node; part && part != node; part = part->Parent()) height *= part->Scale().y;
  return height;
}

// To the left or to the right, from anywhere beside the place. A critical one strikes first, and stands for a moment.
Tween DamageSkin::AnimateShowDamage(Vec2 place, float alpha) {
  const float side = Utility::RandomRange(0, 2) == 0 ? 1 : -1;
  const Vec2 start = place + Vec2{side * Utility::RandomRange(0.5f, 0.75f), Utility::RandomRange(-2.5f, 0.5f)};
  const Vec2 way{side * 0.8f, -1};
  const float size = isCritical ? 1.5f : 1;
  const float flight = isCritical ? 0.4f : animateDuration, strike = isCritical ? flight / 2.6789f : 0;  // seconds
  return Play(2 * strike + flight, [=, this](float seconds) {
    if (seconds < 2 * strike) {
      node->SetPosition(start);
      node->SetScale(size * std::max(2 - seconds / strike, 1.0f));
      return SetAlpha(alpha);
    }
    float share = (seconds - 2 * strike) / flight;
    float fall = std::sin((1.5f * share - 0.92f) * std::numbers::pi_v<float>) + 0.25f;
    node->SetPosition(start + way * Vec2{share, fall});
    node->SetScale(size * Lerp(1.0f, 0.75f, share));
    SetAlpha(alpha * Clamp01(isCritical ? 1 - share : 2 - 2 * share));
  });
}

Tween DamageSkin::AnimateStackHeight(Vec2 place, float alpha) {
  constexpr float growing = 0.1f;  // seconds
  return Play(1, [=, this, height = Height()](float seconds) {
    node->SetPosition(place + Vec2{0, seconds * height});
    node->SetScale(Clamp01(seconds / growing));
    SetAlpha(alpha * Clamp01(2 - 2 * seconds));
  });
}

// `show` hears the seconds that have passed, the first time at once.
Tween DamageSkin::Play(float seconds, const std::function<void(float)>& show) {
  show(0);
  return Animate(this, 0, seconds, seconds, show).SetEase(Ease::Linear);
}
