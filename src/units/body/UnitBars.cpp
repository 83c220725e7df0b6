/*
 * Draws a unit's health, shield and mana as filled shares of bars whose sizes come from the style.
 * SetHP and SetMP store a new share or let it glide there, and Draw paints whatever the fields
 * hold at that moment. SetStyle also sizes the node, in whose laid-out area Draw places the bars.
 */
#include "units/body/UnitBars.h"

#include "engine/draw/Shapes.h"

REGISTER(UnitBars)

void UnitBars::SetStyle(const Style& newStyle) {
  style = newStyle;
  if (!HasBars()) return node->SetSize({});
  float between = style.hpSize.y > 0 && style.mpSize.y > 0 ? gap : 0;
  node->SetSize({std::max(style.hpSize.x, style.mpSize.x) + 2 * padding,
                 style.hpSize.y + between + style.mpSize.y + 2 * padding});
}

void UnitBars::SetHP(float share, bool increase, bool animated) {
  (increase ? oldHP : hp) = share;
  // From 0.8 to 0.5, hp drops at once and oldHP follows, so Draw shows the difference pale; a gain
  // does the reverse.
  Glide(hpMotion, increase ? &UnitBars::hp : &UnitBars::oldHP, share, animated);
}

void UnitBars::SetMP(float share, bool animated) { Glide(mpMotion, &UnitBars::mp, share, animated); }

void UnitBars::Glide(Tween& motion, float UnitBars::* value, float share, bool animated) {
  constexpr float seconds = 0.3f;
  motion.Stop();
  if (!animated) {
    this->*value = share;
    return;
  }
  // Starting from the value shown now keeps an interrupted glide from jumping.
  motion = Animate(this, this->*value, share, seconds, [this, value](float now) { this->*value = now; });
  motion.SetEase(Ease::Linear);
}

void UnitBars::Draw(Painter& painter) {
  Rect area = node->LaidRect();
  if (frame) DrawPicture(painter, *frame, area, {.color = color});
  Rect room{area.x + padding, area.Max().y - padding - style.hpSize.y, style.hpSize.x, style.hpSize.y};
  // Each begins at the left, under the one before it, so that no gaps open between their round ends.
  float shieldEnd = std::min(hp + shield, 1.0f);
  if (oldHP > hp) DrawBar(painter, lostColor, room, oldHP);
  // With hp 0.9 and shield 0.3, the shield ends at 1 and the health over it at 0.7.
  if (shield > 0) DrawBar(painter, shieldColor, room, shieldEnd);
  // A shield for which there is no room behind the health covers its end.
  DrawBar(painter, style.hpColor, room, std::min(hp, 1 - shield));
  DrawBar(painter, mpColor, {area.x + padding, area.y + padding, style.mpSize.x, style.mpSize.y}, mp);
}

void UnitBars::DrawBar(Painter& painter, Color tone, Rect room, float share) const {
  room.width *= share;
  if (fill && room.width > 0) DrawPicture(painter, *fill, room, {.color = color * tone});
}
