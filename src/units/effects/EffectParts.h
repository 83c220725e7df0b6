#pragma once
// Small components for the files of effects, skills and maps. Each runs by itself, and those with a timer begin anew
// whenever their node is shown, as effects are used again:
//
//   <Sprite picture="rune" Rotation.speed="90" DeactiveInTime.lifetime="2"/>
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

// Of the values a turn takes the first number, in degrees. One number in a file stands for both.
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

class DeactiveInTime : public Component {
  FIELDS(Component, lifetime)
 public:
  float lifetime = 1;

  void Activated() override;
};

// Also while it is hidden.
class DestroyInTime : public Component {
  FIELDS(Component, lifetime)
 public:
  float lifetime = 1;

  void Created() override;
};

// The colliders of its node touch only for so long.
class ColliderTurnOff : public Component {
  FIELDS(Component, timer)
 public:
  float timer = 6;

  void Activated() override;
};

// The target works only while the camera shows some of what its node draws.
class DisableWhenInvisible : public Component {
  FIELDS(Component, target)
 public:
  Ref<Component> target;

  void LateUpdate() override;
};

// A click on its button lets all particles and clips of the scene begin again.
class AnimationRestarter : public Component {
 public:
  void Created() override;
  static void OnRestart();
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

// One of these, whenever its body meets another.
class BoundFX : public Component, public ContactHooks {
  FIELDS(Component, sounds)
 public:
  std::vector<std::string> sounds;

  void ContactBegan(const Contact& contact) override;
};

ENUM(GameSoundTypes, MONSTER_SPAWN, MONSTER_DEAD, BOSS_MONSTER_SPAWN, BOSS_MONSTER_DEAD, SHURIKEN_SPAWN, SHURIKEN_MERGE,
     SHURIKEN_UPGRADE, SHURIKEN_PROJECTILE_SHOT, SHURIKEN_PROJECTILE_HIT, HERO_SHURIKEN_EXP_UP,
     HERO_SHURIKEN_PROJECTILE_SHOT, INIT_ANIMATION_START, INIT_ANIMATION_DECK_MOUNT, HP_DECREASE, HERO_SKILL_CAST,
     BANNER_BOSS, BANNER_NEW_WAVE, RESULT_WIN, RESULT_LOSE, BOSS_MONSTER_SKILL_CAST, MONSTER_HIT_BY_EFFECT)

struct GameSound {
  RECORD(type, id, soundName)
  GameSoundTypes type = {};
  int id = 0;  // of the monster or weapon; 0 for all that have none of their own
  std::string soundName;
};

// A scene's sounds by their occasion.
class GameSounds : public Component {
  FIELDS(Component, gameSounds)
 public:
  static GameSounds* Get() { return instance.Get(); }
  std::vector<GameSound> gameSounds;

  const GameSound* Find(GameSoundTypes type, int id) const;  // id 0: the first of that type
  void PlayFX(const GameSound& sound) const;
  void PlayFX(GameSoundTypes type, int id = 0) const;

  void Created() override { instance = this; }

 private:
  static inline Ref<GameSounds> instance;
};

// --- Light

// Gives the nearest MapLight above it this colour, once.
class DayNightCycle : public Component {
  FIELDS(Component, ambientColor)
 public:
  Color ambientColor{0.56078434f, 0.56078434f, 0.56078434f};

  void Created() override;
};

// The same in every frame, and another one to a light of its choice.
class LightSetting : public Component {
  FIELDS(Component, directionLight, lightColor, ambientColor)
 public:
  Maybe<MapLight> directionLight;
  Color lightColor, ambientColor;

  void Update() override;
};
