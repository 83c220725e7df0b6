#pragma once
// The body of a unit: the figures of which it is made, its colours, and the points to which others attach things. Its
// file is in content/units/. What a figure does plays on two tracks: 0 for the state of the body, 1 for actions over
// it.
#include "data/UnitEffects.h"
#include "engine/figures/Particles.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/frame/Tween.h"
#include "net/messages/Names.h"

class GearAttachment;
struct ResourceUnit;

// What a component of a body derives from, beside Component, if it puts the figure together from a pet's genes. It is
// told whenever the body gets another unit.
class GeneHolder {
 public:
  virtual void SetGenes(std::string_view genes) = 0;  // by TomoPartType; none: as its file has it

 protected:
  ~GeneHolder() = default;
};

// A point of the body, on a node of its own.
class UnitSkinTarget : public Component {
  FIELDS(Component, position)
 public:
  using Position = UnitSkinPosition;
  Position position = Position::NONE;
};

class UnitSkin : public Component {
  FIELDS(Component, spines, groupColliders, trShotSkillFrom, rotateTarget, canvasTarget, targetCircle, shadow, dust,
         size)
 public:
  // --- What its file says. Figures and points that it does not name are found by themselves.
  std::vector<Ref<SkeletonPlayer>> spines;
  Maybe<Node> groupColliders;                        // "Colliders": where the unit can be hit
  Maybe<Node> trShotSkillFrom;                       // where its shots begin
  Maybe<UnitSkinTarget> rotateTarget, canvasTarget;  // what turns to where it aims; where its name floats
  Maybe<Node> targetCircle;                          // "UnitTarget": seen while the player aims at it
  Maybe<Node> shadow;                                // fades with the figures
  Maybe<Particles> dust;                             // under its feet while it runs
  Vec2 size;                                         // none: that of the first figure

  Node* Target(UnitSkinPosition position);  // null when it has no such point
  Vec2 GetSize() const;                     // at a scale of 1

  // --- Animations. A figure without that motion is left out; false when none has it.
  // `setAnimationName`: the figures begin with it from now on.
  bool SetAnimation(int track, std::string_view name, bool loop = false, bool resetAfterAnimation = false,
                    bool setAnimationName = false, float timeScale = 1);
  bool AddAnimation(int track, std::string_view name, bool loop = false, float delay = 0);  // after what plays
  void ClearAnimation();
  void ClearAnimation(int track, float mixDuration);
  void StopAnimation(int track, std::string_view name, float mixDuration);  // if that one plays

  // --- What the unit does
  bool isMine = false;  // it is the player's: its steps are heard
  void SetUnitStateAnimation(int state, float stepSpeed = 1);
  static bool HasState(int state, int flags) { return state & flags; }
  void HandleStun(bool stun);
  void SetDirection(Vec2 direction);  // to the left or to the right
  void HandleAttacked(const ResourceUnit& resUnit);
  void HandleDead(bool create);  // a stone stands in its place; create: it does so already
  void HandleRevive();
  void HandleFadeOut(float duration, float delay);
  void ClearCoroutine() { flash.Stop(), flashed = 0; }  // its colour stays as it is now

  void SetGear(const network::TItem* gear);  // null: none
  void SetSpineEnable();
  void UpdateClothes(const network::TUnitClothes& clothes) {}  // bodies look the same in all of them

  // --- Colours
  void SetTintColor(std::optional<Color> tint, std::optional<Color> dark);
  void ApplyGrayScale(bool grayScale);
  void SetSpineAlpha(float alpha, float timeScale);
  float Visibility() const { return alpha * (1 - faded); }  // of its figures, from 0 to 1
  bool HasAppeared();                                       // its figures have been there to be seen

  void Reset();  // as new, for another unit

  void Created() override;
  void Deactivated() override;

 private:
  void PlayState(bool afterWhatPlays);
  void PlaySteps() const;
  Tween Blend(float UnitSkin::* share, float from, float to, float seconds);
  void ShowColor();

  std::vector<Ref<UnitSkinTarget>> targets;
  Color tintColor, darkColor;
  float alpha = 1, flashed = 0, faded = 0;  // how far it is red from a hit, and gone after its death
  bool isRunning = false, stunned = false, hasAppeared = false;
  float stepSpeed = 1;
  double attackedAt = 0, hitAnimationPlayedAt = 0;  // Time().utc
  Tween flash, fade;
  Ref<Node> tombStone;
  Ref<GearAttachment> gearAttachment;  // from its first gear on
};
