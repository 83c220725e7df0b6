#pragma once
// A number that shows what a hit has done. How it looks is an item that the player chooses: its template is written
// with this class, and may have one look for critical hits and one for the others.
#include "engine/elements/Label.h"

class DamageSkin : public Component {
  FIELDS(Component, txtNormal, txtCritical, sign)
 public:
  Maybe<Label> txtNormal, txtCritical;
  std::string sign;  // stands before the number

  // Shows one at this place of the field, from where it flies off and fades. An unknown skin becomes the default one.
  static void Show(int skinID, int64_t damage, bool isCritical, float opacity, Vec2 place);

  // `limit`: how many groups of digits are shown, from the highest on: "24K" or "24K 860". 0 is a miss.
  void Initialize(int64_t damage, bool isCritical, int limit);
  void SetAlpha(float alpha) { node->opacity = Clamp01(alpha); }
  void AnimateShowDamage(Vec2 place, float opacity = 1);  // then it is given back

  void Update() override;

 private:
  void Fly(float seconds);

  bool isCritical = false;
  Vec2 start, way;
  float opacity = 1;
  double begun = 0;  // Time().game; 0: it stands still
};
