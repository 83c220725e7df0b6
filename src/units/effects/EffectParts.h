#pragma once
// Small components for the files of effects, skills and maps. Each runs by itself, and those with a timer begin anew
// whenever their node is shown, as effects are used again:
//
//   <Sprite picture="rune" Rotation.speed="90" ColliderTurnOff.timer="2"/>
#include <optional>

#include "engine/figures/Curve.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "engine/physics/Body.h"

// --- Motion

// Stays where another node is, without being its child.
class TargetFollower : public Component {
  FIELDS(Component, target)
 public:
  Maybe<Node> target;
  std::optional<Ref<Component>> owner;  // once this is gone the target serves somebody else, and it stays behind

  void Update() override { LateUpdate(); }
  void LateUpdate() override;
};

// Turns these nodes, else its own, to one angle as the field sees it, whatever their parents do.
class Rotation : public Component {
  FIELDS(Component, targetTransforms, speed, euler)
 public:
  std::vector<Ref<Node>> targetTransforms;
  float speed = 1, euler = 0;  // degrees a second, and degrees

  void Started() override;
  void Update() override;
};

// Mirrors its node while that points to the left, so that what flies there does not lie on its back.
class Upright : public Component {
 public:
  void Activated() override { LateUpdate(); }
  void LateUpdate() override;
};

// Turns its node further, by so many degrees a second.
class ParticleScript_eco : public Component {
  FIELDS(Component, speed)
 public:
  float speed = 0;

  void Update() override;
};

// The keys of its curves stand at seconds, and the last of them ends a period.
class PeriodicShaker : public Component {
  FIELDS(Component, magnitude, curveX, curveY)
 public:
  float magnitude = 0;
  Curve<float> curveX, curveY;

  void Activated() override { initPos = node->Position(); }
  void Update() override;
  void Deactivated() override { node->SetPosition(initPos); }

 private:
  Vec2 initPos;
};

ENUM(TweenedValue, Move, Rotate, Scale)
ENUM(TweenLoop, Restart, Yoyo)

// Of the values a turn takes the first number, in degrees. One number in a file stands for both. Angles, and places on
// the field, are those in the world.
class CompactTweener : public Component {
  FIELDS(Component, animationType, startDelay, isInitStart, startValue, endValue, duration, isLooping, loopDelay,
         loopType, curve)
 public:
  TweenedValue animationType = TweenedValue::Move;
  bool isInitStart = false;  // it begins at `startValue`, else as it stands
  Vec2 startValue, endValue;
  float startDelay = 0, duration = 1, loopDelay = 0;
  bool isLooping = true;
  TweenLoop loopType = TweenLoop::Restart;
  Curve<float> curve{0, 1};

  void Created() override { rest = Value(); }
  void Activated() override;
  void Deactivated() override { tween.Stop(); }

 private:
  Vec2 Value() const;
  void SetValue(Vec2 value);
  Tween Move(Vec2 from, Vec2 to);
  Routine Play();

  Vec2 rest;
  Tween tween;
};

// --- Time

// The colliders of its node touch only for so long.
class ColliderTurnOff : public Component {
  FIELDS(Component, timer)
 public:
  float timer = 6;

  void Activated() override;
};

// --- Sound

//   <Node PlayFX=""><onAwake soundName="explosion" delay="0.8"/></Node>
class PlayFX : public Component {
  FIELDS(Component, onAwake)
 public:
  struct FX {
    RECORD(soundName, delay)
    std::string soundName;
    float delay = 0;
  };
  std::vector<FX> onAwake;

  static void PlayFx(std::string_view names);  // "hit,fire"

  void Activated() override;
};
