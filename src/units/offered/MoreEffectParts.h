#pragma once
// More small components for the files of effects, skills and maps; see units/effects/EffectParts.h.
#include <optional>

#include "engine/figures/Sprite.h"
#include "engine/physics/Body.h"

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

// Switches the target on when the camera begins to show some of what its node draws, and off when it no longer does.
class DisableWhenInvisible : public Component {
  FIELDS(Component, target)
 public:
  Ref<Component> target;

  void LateUpdate() override;
  void Deactivated() override { Switch(false); }

 private:
  void Switch(bool on);

  std::optional<bool> isOn;  // unless somebody else has switched it
};

// A click on its button lets all particles and clips of the scene begin again.
class AnimationRestarter : public Component {
 public:
  void Created() override;
  static void OnRestart();
};

// --- Sound

// Plays one of these whenever its body meets another.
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
