#pragma once
// A number that shows what a hit has done. How it looks is an item that the player chooses: its template is written
// with this class, and may have one look for critical hits and one for the others.
#include "engine/elements/Label.h"

class DamageSkin : public Component {
  FIELDS(Component, txtNormal, txtCritical)
 public:
  Maybe<Label> txtNormal, txtCritical;  // what is below one of them, such as an icon, comes and goes with it

  static constexpr float animateDuration = 0.8f;  // seconds; that of a critical one is half as long

  // "128K"; `limit` as in ToUnitString
  void Initialize(int64_t damage, bool isCritical, int limit);
  float Height() const;  // of its digits
  void SetAlpha(float alpha) { node->opacity = Clamp01(alpha); }

  // At the end of these it has faded away.
  Tween AnimateShowDamage(Vec2 place, float alpha = 1);   // to one side, in an arc
  Tween AnimateStackHeight(Vec2 place, float alpha = 1);  // straight up, by its height

 private:
  Label& Shown() const { return isCritical ? *txtCritical : *txtNormal; }
  Tween Play(float seconds, const std::function<void(float)>& show);

  bool isCritical = false;
};
