#pragma once
#include "data/ResourceBase.h"
#include "data/UnitEffects.h"

ENUM(SkillType, ACTIVE, PASSIVE)

// Anything that a unit casts: a weapon's shot, a skill, what a buff or a pet adds. Values by level go by the level of
// the item that carries the skill.
struct ResourceSkill : ResourceBase {
  using Type = SkillType;
  using UseSkill = ::UseSkill;

  static const ResourceSkill* Get(int id);

  FIELD(Type, type);
  FIELD(SpritePath, sprite, WithID("Skill_"));
  FIELD(ItemID, defaultItemID);  // carries it
  FIELD(ItemID, currentItemID);
  FIELD(SkillID, originalSkillID);  // whose place it takes when the player's clothes say so
  FIELD(SkillID, targetSkillID);    // a hit counts as one of this skill

  // --- Casting
  FIELD(ConditionValue<float>, coolTime);       // seconds
  FIELD(ConditionValue<float>, fixedCoolTime);  // in its place, and no stat shortens it
  FIELD(ConditionValue<float>, stackCoolTime);
  FIELD(ConditionValue<float>, initCoolTime);  // when the unit gets the skill
  FIELD(ConditionValue<float>, initFixedCoolTime);
  FIELD(int, mpCost);
  FIELD(ConditionValue<int>, totalMpCost);
  FIELD(int, stack);  // how many casts it can save up
  FIELD(BuffID, resetStackBuffID);
  FIELD(float, awareDistance);  // how far it looks for a target
  const float awareSquaredDistance = awareDistance * awareDistance;
  FIELD(bool, look, true);               // the unit turns to its target
  FIELD(float, moveDisableTime);         // seconds for which it then stands still
  FIELD(ConditionValue<float>, param1);  // how strong it is
  FIELD(float, addClientElementPoint);
  FIELD(float, requiredClientElementPoint);  // for an ultimate skill
  FIELD(int, randomEquipSkillMaxGrade, INT_MAX);
  FIELD(SkillID, randomEquipSkillBackupSkillID);

  // --- The shot
  FIELD(float, time, 10);  // seconds that it lasts
  FIELD(float, period);    // after which its effect repeats
  FIELD(float, shotDelay);
  FIELD(float, removeDelay);
  Vec3 shotDir = Normalized(ReadField<Vec3>("shotDir", "Vec3", {}));
  FIELD(Vec3, shotOffset);
  FIELD(Vec3, randomShotOffset);
  FIELD(float, shotTheta);
  FIELD(float, minShotDistance);
  FIELD(float, maxShotDistance);
  FIELD(float, minRandomDistance);
  FIELD(float, maxRandomDistance);
  FIELD(float, velocity, 1);
  FIELD(float, minVelocity, 1);
  FIELD(float, tangentSpeed);  // sideways, for a curve
  FIELD(float, followSenderDirectionSpeed);
  FIELD(int, projectileAngle);  // with another number than 0 it turns to where it flies, and so much further
  FIELD(ConditionValue<float>, prefabSize);

  // --- Several at once
  FIELD(ConditionValue<int>, multiShotCnt);
  FIELD(ConditionValue<int>, addMultiShotCnt);
  FIELD(ConditionValue<float>, multiShotDelay);
  FIELD(float, multiShotAngle);  // between two
  FIELD(float, randomAngle);
  FIELD(ConditionValue<float>, posDelta);  // between two

  // --- Hits
  FIELD(float, hitRange, 10);
  const float squaredHitRange = hitRange * hitRange;
  FIELD(int, penetrationCnt);  // units that it passes through
  FIELD(ConditionValue<int>, addPenetrationCnt);
  FIELD(int, maxPenetrationCnt, INT_MAX);
  FIELD(float, interval);                 // seconds between two hits on a unit
  FIELD(float, penetrationInterval);      // the same for one that passes through
  FIELD(float, hitVelocityPercent, 100);  // the speed that a hit leaves it

  // --- What players see and hear
  FIELD(std::string, animation, "Attack1");
  FIELD(TemplatePath, prefab, WithID("Skill_"));
  FIELD(TemplatePath, hitPrefab, "Hit_Effect_1");
  FIELD(TemplatePath, hitWallPrefab, "Hit_Effect_1");
  FIELD(TemplatePath, awakenTrailPrefab);
  FIELD(bool, hitPrefabFollows);
  FIELD(float, hitPrefabTime, 1);
  FIELD(SoundName, sound);
  FIELD(SoundName, shotSound);
  FIELD(SoundName, hitSound);
  FIELD(bool, hideable, true);  // for who hides the skills of allies
  FIELD(List<AddGhostTrail>, addGhostTrails);
  FIELD(List<AddGlitter>, addGlitters);
  FIELD(ConditionValue<float>, dimmedTime);  // seconds for which the screen darkens
  FIELD(ConditionValue<int>, indicatorSize);
  // The camera shakes for who casts, and for all who see it.
  FIELD(float, selfCameraShake);
  FIELD(float, selfCameraShakeDuration);
  FIELD(float, selfCameraShakeDelay);
  FIELD(float, globalCameraShake);
  FIELD(float, globalCameraShakeDuration);
  FIELD(float, globalCameraShakeDelay);
  // For descriptions
  FIELD(ConditionValue<float>, displayAttackPercentDamage);
  FIELD(ConditionValue<float>, displayNeutralAttackPercentDamage);
  FIELD(ConditionValue<float>, displayMagicAttackPercentDamage);
  FIELD(ConditionValue<float>, displayElementAttackPercentDamage);
  FIELD(ConditionValue<float>, displayElementMagicAttackPercentDamage);

  // --- Skills that it sets off
  FIELD(List<UseSkill>, useSkills);
  FIELD(List<UseSkill>, consecutiveUseSkills);
  FIELD(List<UseSkill>, stackUseSkills);  // one for each cast that is saved up
  FIELD(List<UseSkill>, awakenReplaceUseSkills);
  FIELD(List<UseSkill>, ultimateReplaceUseSkills);

  ResourceSkill() : ResourceBase(ResourceType::SKILL) {}

 private:
  static Vec3 Normalized(Vec3 direction);
};
