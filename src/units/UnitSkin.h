#pragma once
// The body of a unit: the figures of which it is made, its colours, and the points to which others attach things. Its
// file is in content/units/. What a figure does plays on two tracks: 0 for the state of the body, 1 for actions over
// it.
#include "data/UnitEffects.h"
#include "engine/figures/Particles.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/frame/Tween.h"

struct ResourceUnit;

// A point of the body, on a node of its own.
class UnitSkinTarget : public Component {
  FIELDS(Component, position)
 public:
  UnitSkinPosition position = UnitSkinPosition::NONE;
};

class UnitSkin : public Component {
  FIELDS(Component, spines, groupColliders, trShotSkillFrom, targetCircle, dust, size)
 public:
  // --- What its file says. Figures and points that it does not name are found by themselves.
  std::vector<Ref<SkeletonPlayer>> spines;
  Maybe<Node> groupColliders;   // "Colliders": where the unit can be hit
  Maybe<Node> trShotSkillFrom;  // where its shots begin
  Maybe<Node> targetCircle;     // "UnitTarget": seen while the player aims at it
  Maybe<Particles> dust;        // under its feet while it runs
  Vec2 size;                    // none: that of the first figure

  Node* Target(UnitSkinPosition position);  // null when it has no such point
  Vec2 GetSize() const;                     // at a scale of 1

  // --- Animations. A figure without that motion is left out; false when none has it.
  bool SetAnimation(int track, std::string_view name, bool loop = false, bool resetAfterAnimation = false,
                    float timeScale = 1);
  bool AddAnimation(int track, std::string_view name, bool loop = false, float delay = 0);  // after what plays
  void ClearAnimation();
  void ClearAnimation(int track, float mixDuration);
  void StopAnimation(int track, std::string_view name, float mixDuration);  // if that one plays

  // --- What the unit does
  void SetUnitStateAnimation(int state, float stepSpeed = 1);
  void HandleStun(bool stun);
  void SetDirection(Vec2 direction, bool atOnce = false);  // it turns to the left or to the right
  void HandleAttacked(const ResourceUnit& resUnit);
  void HandleDead(bool create);  // a stone stands in its place; create: it does so already
  void HandleRevive();
  void HandleFadeOut(float duration, float delay);

  // --- Colours
  void SetTintColor(std::optional<Color> tint, std::optional<Color> dark);
  void ApplyGrayScale(bool grayScale);
  void SetSpineAlpha(float alpha, float timeScale);

  void Reset();  // as new, for another unit

  void Created() override;

 private:
  void ShowColor(Color color);
  void SetWidth(float share);

  std::vector<Ref<UnitSkinTarget>> targets;
  Color tintColor;
  bool isRunning = false, stunned = false;
  float stepSpeed = 1;
  double attackedAt = 0, hitAnimationPlayedAt = 0;  // Time().utc
  Tween flash, fade, turn;
  Ref<Node> tombStone;
};
