#pragma once
// A number that shows what a hit has done. How it looks is an item that the player chooses: its template is written
// with this class, and may have one look for critical hits and one for the others.
#include "engine/elements/Label.h"

struct DamageNumber {
  int skinID = 0;  // an unknown one becomes the default one
  int64_t amount = 0;
  bool isCritical = false;
  float opacity = 1;
};

class DamageSkin : public Component {
  FIELDS(Component, txtNormal, txtCritical, sign)
 public:
  Maybe<Label> txtNormal, txtCritical;  // what is below one of them, such as an icon, comes and goes with it
  std::string sign;                     // stands before the number

  // Shows one beside this place of the field, from where it flies off and fades.
  static void Show(const DamageNumber& number, Vec2 place);

  // "128K"; `limit` as in ToUnitString
  void Initialize(int64_t damage, bool isCritical, int limit);
  float Size() const { return isCritical ? 1.5f : 1; }  // its scale while it is read
  float Height() const;                                 // of its digits, at a scale of 1
  void SetAlpha(float alpha) { node->opacity = Clamp01(alpha); }

  // At the end of these it has faded away.
  Tween AnimateShowDamage(Vec2 place, float opacity = 1);   // to one side, in an arc
  Tween AnimateStackHeight(Vec2 place, float opacity = 1);  // straight up, by its height

 private:
  Label& Shown() const { return isCritical ? *txtCritical : *txtNormal; }
  Tween Play(float seconds, const std::function<void(float)>& show);

  bool isCritical = false;
};
