#pragma once
// Options of weapons and armour: the pools from which new ones get theirs at random, and the ten ultimate ones.
#include "data/AddItems.h"
#include "data/AddStats.h"

// An entry of a pool.
struct WeaponOptionGroup {
  FIELD(int, id);
  FIELD(int, grade);
  FIELD(int, maxLevel, INT_MAX);
  FIELD(int, clientGrade);  // that players see
  FIELD(float, weight, 1);
  LOCALIZED(prefix);          // goes before the item's name
  FIELD(AddStats, addStats);  // by the option's level
  FIELD(bool, deprecated);
  FIELD(bool, enabled, true);          // can be drawn; a deprecated one never
  FIELD(AddItems, decomposeAddItems);  // given in addition when the item is taken apart

  WeaponOptionGroup() { enabled &= !deprecated; }
};

struct UltimateShurikenOption {
  template <class T>
  struct Option {
    FIELD(int, max);  // the highest level
    FIELD(ConditionValue<int>, cost);
    FIELD(ConditionValue<T>, value);
    FIELD(ConditionValue<T>, displayValue, value);
    FIELD(SpritePath, sprite);
  };

  ENTRY(Option<int>, multiShotCnt);
  ENTRY(Option<int>, penetrationCnt);
  ENTRY(Option<float>, prefabSize);
  ENTRY(Option<int>, mpCost);
  ENTRY(Option<int>, totalMPCost);
  ENTRY(Option<float>, damage);
  ENTRY(Option<float>, ultimateCriticalSkillProb);
  ENTRY(Option<float>, ultimateCriticalSkillDamage);
  ENTRY(Option<float>, ultimateSkillDamage);
  ENTRY(Option<float>, ultimateSkillElementPoint);
};
