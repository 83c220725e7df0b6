#pragma once
#include "data/ResourceBase.h"
#include "data/UnitEffects.h"

// A state that the servers put on a unit for some time. Values by level have one for each of the buff's two levels.
// `desc` may hold {0} for how often it is stacked.
struct ResourceBuff : ResourceBase {
  static const ResourceBuff* Get(int id);

  FIELD(SpritePath, sprite, WithID("buff_"));
  FIELD(ConditionValue<float>, time);  // seconds
  FIELD(int, clientMaxStack);          // above 0 the icon fills up to it
  FIELD(int, order);                   // among the buffs shown; those with 0 go by their end
  FIELD(SoundName, sound);
  FIELD(TemplatePath, prefab, WithID("buff_"));
  // When there is no such template: for allies, and for all others
  FIELD(TemplatePath, allyPrefab);
  FIELD(TemplatePath, enemyPrefab);
  FIELD(UnitSkinPosition, targetPosition);
  FIELD(std::optional<Color>, addTintColor);
  FIELD(std::optional<Color>, addTintDarkColor);
  FIELD(List<AddGhostTrail>, addGhostTrails);
  FIELD(List<AddGlitter>, addGlitters);
  FIELD(std::string, animation);  // of the effect
  FIELD(float, transparency);
  FIELD(List<UseSkill>, useSkills);
  FIELD(ConditionValue<float>, unitScale);
  FIELD(TextKey, statusKey);  // shown in the middle of the screen; {0} is the unit's name
  FIELD(bool, visible, true);

  ResourceBuff() : ResourceBase(ResourceType::BUFF) {}
};
