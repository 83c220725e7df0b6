/*
 * Draws a unit's health, shield and mana as bars inside an optional frame. The setters take shares
 * of a full bar and either set them at once or let a tween move them, and Draw paints whatever the
 * values are at that moment. Health has two values, hp and oldHP, and the strip between them shows
 * the change.
 */
#include "units/UnitBars.h"

#include "engine/draw/Shapes.h"

REGISTER(UnitBars)

void UnitBars::SetStyle(const Style& newStyle) {
  style = newStyle;
  // The gap counts only between two bars. Heights 6 and 4 with a gap of 1 and padding of 1 make
  // 13; without the mana bar it is 8.
  float between = style.hpSize.y > 0 && style.mpSize.y > 0 ? gap : 0;
  node->SetSize({std::max(style.hpSize.x, style.mpSize.x) + 2 * padding,
                 style.hpSize.y + between + style.mpSize.y + 2 * padding});
}

// One end jumps and the other glides after it. From 0.8 to 0.5, hp is 0.5 at once and oldHP sinks
// to it; from 0.5 to 0.7, oldHP jumps and hp rises. So oldHP is not below hp, and both end at the
// same share.
void UnitBars::SetHP(float share, bool animated) {
  bool isGain = share > hp;
  (isGain ? oldHP : hp) = share;
  Glide(hpMotion, isGain ? &UnitBars::hp : &UnitBars::oldHP, share, animated);
}

void UnitBars::SetMP(float share, bool animated) { Glide(mpMotion, &UnitBars::mp, share, animated); }

void UnitBars::Glide(Tween& motion, float UnitBars::* value, float share, bool animated) {
  constexpr float seconds = 0.3f;
  motion.Stop();
  if (!animated) {
    this->*value = share;
    return;
  }
  motion = Animate(this, this->*value, share, seconds, [this, value](float now) { this->*value = now; });
  motion.SetEase(Ease::Linear);
}

void UnitBars::Draw(Painter& painter) {
  Rect area = node->LaidRect();
  if (frame) DrawPicture(painter, *frame, area, {.color = color});
  Rect room{area.x + padding, area.Max().y - padding - style.hpSize.y, style.hpSize.x, style.hpSize.y};
  DrawBar(painter, lost, room, hp, oldHP);
  DrawBar(painter, style.fill, room, 0, hp);
  // The shield lies behind the health, and over its end when there is no room for it.
  float end = std::min(hp + shield, 1.0f);
  // With health 0.7 and shield 0.2 this covers 0.7 to 0.9. With 0.9 and 0.3 the end is held at 1,
  // so it starts at 0.7 and covers the last of the health, which is why it is drawn after it.
  DrawBar(painter, shieldFill, room, std::max(end - shield, 0.0f), end);
  DrawBar(painter, manaFill, {area.x + padding, area.y + padding, style.mpSize.x, style.mpSize.y}, 0, mp);
}

void UnitBars::DrawBar(Painter& painter, const Picture* fill, const Rect& room, float from, float to) const {
  if (!fill || to <= from || room.width <= 0) return;
  DrawPicture(painter, *fill, {room.x + room.width * from, room.y, room.width * (to - from), room.height},
              {.color = color});
}
