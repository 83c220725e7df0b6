#pragma once
// The health of a unit, with its shield, and its mana: one small drawing, since there are a hundred on the field.
#include "engine/frame/Tween.h"
#include "engine/stage/Drawable.h"

class UnitBars : public Drawable {
  FIELDS(Drawable, frame, fill, lostColor, shieldColor, mpColor, padding, gap)
 public:
  // --- What its file says
  const Picture *frame = nullptr, *fill = nullptr;  // the second one is white
  Color lostColor, shieldColor, mpColor;
  float padding = 4, gap = 4;  // around the bars and between them

  // --- How this kind of unit has them. No size: no such bar.
  struct Style {
    RECORD(hpColor, hpSize, mpSize)
    Color hpColor;
    Vec2 hpSize, mpSize;
  };
  void SetStyle(const Style& style);
  bool HasBars() const { return style.hpSize.x > 0 || style.mpSize.x > 0; }

  // Shares of what the unit can have. What was lost stays pale for a moment.
  void SetHP(float share, bool increase, bool animated);
  void SetMP(float share, bool animated);
  void SetShield(float share) { shield = share; }

  void Draw(Painter& painter) override;

 private:
  void Glide(Tween& motion, float UnitBars::* value, float share, bool animated);
  void DrawBar(Painter& painter, Color tone, Rect room, float share) const;

  Style style;
  float hp = 1, oldHP = 1, mp = 1, shield = 0;
  Tween hpMotion, mpMotion;
};
