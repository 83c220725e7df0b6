#pragma once
// The part of an item's record that says how it grows: levels, awakening, random options, slots, durability. A cost of
// the way from level L to L + 1 is the value at L; one of 0 or less is none. What raises the cap from `maxLevel` on
// counts its own steps: the first is at 1.
#include "data/ItemDisplay.h"
#include "data/WeaponOptions.h"

struct ItemGrowth {
  struct AwakenMaterials {
    FIELD_FROM("Grade", int, step);
    CONTENT(List<ItemID>, ids);
  };

  // --- Levels
  FIELD(int, maxLevel, INT_MAX);
  FIELD(int, extendedMaxLevel);  // in place of `maxLevel`, unless it is 0
  FIELD(ConditionValue<ItemID>, extendLevelItemID);
  FIELD(ConditionValue<int>, extendLevelCount);
  FIELD(ConditionValue<ItemID>, levelUpItemID);
  FIELD(ConditionValue<int>, levelUpCount);
  FIELD(ConditionValue<ItemID>, levelUpSubItemID);
  FIELD(ConditionValue<int>, levelUpSubCount);
  FIELD(ConditionValue<int64_t>, levelUpPrice);
  FIELD(ConditionValue<int>, levelUpCashPrice);
  FIELD(ConditionValue<float>, levelUpProbPercent);
  FIELD(ConditionValue<int>, levelUpProbFailLimit);          // failures after which support items are of no use
  FIELD(ItemID, levelUpProbBonusItemID);                     // raises the chance
  FIELD(ConditionValue<float>, levelUpProbBonusPercent);     // by so much each
  FIELD(ConditionValue<float>, levelUpProbMaxBonusPercent);  // up to here; 0 or less is 100
  FIELD(float, levelUpProbBonusPremiumRatio, 1);             // for who has the relic premium
  FIELD(ConditionValue<ItemID>, levelUpUltimateItemID);
  FIELD(ConditionValue<int>, levelUpUltimateCount);
  FIELD(ConditionValue<int>, levelUpDurabilityPenalty);
  FIELD(bool, upgradable, true);
  FIELD(int, upgradeCount);
  FIELD(ConditionValue<float>, upgradeProbPercent);  // of the fishing rod

  // --- Experience
  FIELD(int, exp);  // that it gives
  FIELD(ConditionValue<int>, requiredEXP);
  FIELD(ConditionValue<int>, mergeEXP);  // that it gives to what it is merged into
  FIELD(ConditionValue<ItemID>, addEXPSourceItemID);
  FIELD(ConditionValue<ItemID>, resetRewardItemID);  // the reward of each level

  // --- Promotion
  FIELD(List<MaterialItem>, gradeUpMaterialItems);
  FIELD(int, gradeUpCashPrice);
  FIELD(ItemID, gradeUpResultItemID);  // 0 when it cannot be promoted

  // --- Awakening, by step
  FIELD(ConditionValue<int>, awakenMinLevel);
  FIELD(ConditionValue<int>, awakenMaxLevel);
  FIELD(ConditionValue<int>, awakenEXP);  // that it gives as material
  FIELD(ConditionValue<int>, requiredAwakenEXP);
  FIELD(List<AwakenMaterials>, awakenMaterialIDs);
  FIELD(ConditionValue<float>, awakenAdditionalDamagePercent);
  FIELD(ConditionValue<float>, awakenMaxHPPercentHeal);
  FIELD(ConditionValue<float>, awakenAdditionalStatPercent);
  FIELD(ConditionValue<float>, awakenPartiallyFixedDamagePercent);
  FIELD(int, resetCashPrice, -1);
  FIELD(int, resetUltimateCashPrice, -1);

  // --- Random options
  FIELD(int, mainOptionInitMinLevel, 1);
  FIELD(int, mainOptionInitMaxLevel, 1);
  FIELD(int, mainOptionInitLevelMinRange);  // how far from the item's level the range begins that players see
  FIELD(int, mainOptionInitLevelMaxRange, INT_MAX);
  FIELD(ConditionValue<float>, mainOptionLevelUpProbPercent);  // the first level with 0 is the highest
  FIELD(ConditionValue<int>, mainOptionMinLevelUp, 1);
  FIELD(ConditionValue<int>, mainOptionMaxLevelUp, 1);
  FIELD(int, elementOptionInitMinLevel);
  FIELD(int, elementOptionInitMaxLevel);
  FIELD(int, optionInitMinCount);
  FIELD(int, optionInitMaxCount);
  FIELD(int, optionMaxCount);
  FIELD(float, prefixOptionProbPercent);
  FIELD(Entries<&WeaponOptionGroup::id>, weaponOptionGroups);
  FIELD(Entries<&WeaponOptionGroup::id>, weaponElementOptionGroups);
  FIELD(Entries<&WeaponOptionGroup::id>, weaponPrefixOptionGroups);
  FIELD(List<SkillID>, weaponReplaceSkillDataIDs);  // that an option may replace
  FIELD(ItemID, parentOption);                      // uses the pools of this item
  FIELD(ItemID, addOptionsUtilityID, 51036);
  FIELD(int, addOptionsUtilityCount);
  FIELD(ConditionValue<ItemID>, rerollUtilityID, 51003);
  FIELD(int, rerollCost, 1);
  FIELD(ConditionValue<int>, rerollLimit, INT_MAX);  // by how often it was extended, from 1
  FIELD(int, addRerollCost, INT_MAX);                // of one more; INT_MAX when none is for sale
  FIELD(ItemID, inheritOptionItemID);
  FIELD(int, inheritOptionCount);

  // --- Slots
  FIELD(int, minTamaSlot);
  FIELD(int, maxTamaSlot);
  FIELD(int, tamaUnlockCashPrice);
  FIELD(ItemID, tamaUnlockItemID);
  FIELD(int, tamaUnlockCount);
  FIELD(int, tamaRegisterCashPrice);
  FIELD(ItemID, tamaRegisterItemID);
  FIELD(int, tamaRegisterCount);
  FIELD(int, tamaReleaseCashPrice);
  FIELD(ItemID, tamaReleaseItemID);
  FIELD(int, tamaReleaseCount);
  FIELD(int, minOrbSlot);
  FIELD(int, maxOrbSlot);
  FIELD(int, minOrbLevel);
  FIELD(int, maxOrbLevel);
  FIELD(int, orbReleaseCashPrice);
  FIELD(ItemID, orbReleaseItemID);
  FIELD(int, orbReleaseCount);
  FIELD(int, orbType);
  FIELD(int, sealRegisterCashPrice);
  FIELD(ItemID, sealRegisterItemID);
  FIELD(int, sealRegisterCount);
  FIELD(int, sealType);

  // --- Durability
  FIELD(int, maxDurability);
  FIELD(int, addDurability);  // that a repair gives back
  FIELD(float, addDurabilityPercent);
  FIELD(int, maxEquipGrade);  // that a pet can wear

  // --- Options of thrown weapons: the highest level of each, and what a level gives
  FIELD(bool, shurikenOptionEnabled);
  FIELD(bool, ultimateShurikenOptionEnabled);
  FIELD(int, shurikenOptionMultiShotCntMax);
  FIELD(int, shurikenOptionMultiShotAngleMax);
  FIELD(ConditionValue<float>, shurikenOptionMultiShotAngleDelta);
  FIELD(int, shurikenOptionPenetrationCntMax);
  FIELD(ConditionValue<float>, shurikenOptionPenetrationIgnoreDefenseDelta);
  FIELD(ConditionValue<float>, shurikenOptionPenetrationIgnoreElementDefenseDelta);
  FIELD(int, shurikenOptionVelocityMax);
  FIELD(ConditionValue<float>, shurikenOptionVelocityDelta);
  FIELD(int, shurikenOptionPrefabSizeMax);
  FIELD(ConditionValue<float>, shurikenOptionPrefabSizeDelta);
  FIELD(int, shurikenOptionMPCostMax);
  FIELD(ConditionValue<int>, shurikenOptionMPCostDelta);
  FIELD(ConditionValue<int>, shurikenOptionTotalMPCostDelta);
  FIELD(int, shurikenOptionStackMax);
  FIELD(std::unique_ptr<const UltimateShurikenOption>, ultimateShurikenOption);
  LOCALIZED(ultimateShurikenDesc);

  // --- Stats
  FIELD(AddStats, addStats);       // while it is owned or in effect
  FIELD(AddStats, equipAddStats);  // while it is worn
  FIELD(AddStats, rankAddStats);   // by the rank in duels
  FIELD_FROM("StatGroup", Entries<&StatGroup::mainStat>, statGroup);

  // --- Skills
  FIELD(SkillID, defaultSkillID);
  // For the description of the skill, by level
  FIELD(ConditionValue<float>, skillParam1);
  FIELD(ConditionValue<float>, skillParam2);
  FIELD(ConditionValue<float>, skillParam3);
  FIELD(ConditionValue<float>, skillParam4);
  // For `replaceDesc`
  FIELD(ConditionValue<float>, replaceSkillParam1);
  FIELD(ConditionValue<float>, replaceSkillParam2);
  FIELD(ConditionValue<float>, replaceSkillParam3);
  FIELD(ConditionValue<float>, replaceSkillParam4);
  FIELD(List<DescGroup>, skillDescs);
  FIELD(List<DescGroup>, specialDescs);
  FIELD(List<DescGroup>, awakenDescs);
  FIELD(List<DescGroup>, ultimateShurikenDescGroups);
};
