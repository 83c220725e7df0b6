#pragma once
// The part of an item's record that says what it does and what it belongs to: potions, pets, small games, events,
// rankings, and its links to other records.
#include "data/ItemDisplay.h"

struct ItemUses {
  // --- Potions and food
  FIELD(float, addHP);
  FIELD(float, maxHPPercentAddHP);
  FIELD(float, addMP);
  FIELD(float, maxMPPercentAddMP);
  FIELD(List<BuffID>, addBuffs);

  // --- Pets
  FIELD(float, addPetCloseness);
  FIELD(float, addPetFullness);
  FIELD(float, addPetEXP);
  FIELD(int, maxCloseness);
  FIELD(int, maxFullness);
  // On a dispatch
  FIELD(float, conquerClosenessPerMinute);
  FIELD(int, conquerMinCloseness);
  FIELD(float, conquerPower);
  FIELD(float, maxConquerSpeed);
  FIELD(float, conquerRewardCash);
  FIELD(ItemID, assetID);  // used up by ultimate growth

  // --- Fishing and farming
  FIELD(ConditionValue<int>, initGrade);          // of a catch: drawn as one of the steps,
  FIELD(ConditionValue<float>, initGradeWeight);  // by these weights
  FIELD(ConditionValue<float>, eventFishingSuccessValue);
  FIELD(ConditionValue<float>, eventFishingMinusValue);
  FIELD(float, eventFishingMinusSeconds);
  FIELD(ConditionValue<ItemID>, eventItemID);
  FIELD(int, sizeThreshold);  // from which a catch is a large one
  FIELD(ConditionValue<ItemID>, fishRewardItemID);
  FIELD(ConditionValue<int>, fishRewardItemCount);
  FIELD(ConditionValue<int>, fishRewardPoint);
  FIELD(ConditionValue<ItemID>, plantRewardItemID);
  FIELD(ConditionValue<int>, plantRewardItemCount);
  FIELD(ConditionValue<int>, plantRewardPoint);

  // --- Links
  FIELD(ItemID, parentID);
  FIELD(ItemID, childID);  // the next form of a relic
  FIELD(ItemID, skinParentID);
  FIELD(ItemID, materialParentID);  // counts as this where materials are asked for
  FIELD(int, clientMaterialGroupID);
  FIELD(List<ItemID>, childItemIDs);               // of a set or a collection
  FIELD(List<ItemID>, eventChildItemIDs);          // whose red dots it wears
  FIELD(ItemID, recipeID);                         // that makes it
  FIELD(ConditionValue<ItemID>, conditionItemID);  // a world stat shows when all of these allow it
  FIELD(ConditionValue<ItemID>, targetItemID);     // what it acts on; of a pass its free and its paid track
  FIELD(int, targetID);                            // achievements with the same number give it their red dot
  FIELD(MapID, currentMapID);
  FIELD(ItemID, currentItemID);
  FIELD(int, world);
  FIELD(int, attack);
  FIELD(AchievementID, achievementID);
  FIELD(List<AchievementID>, achievementIDs);  // the steps of a pass, the locks of an entrance
  FIELD(int, availableLevel);                  // from which a world stat can be raised
  FIELD(List<ItemID>, parentStats);            // and how many of these must have which level for it
  FIELD(int, availableParentStatCnt, 1);
  FIELD(int, availableParentStatLevel);
  FIELD(int, eventID);
  FIELD(List<ItemID>, gachaRetryItemIds);

  // --- Boards
  FIELD(bool, initialOpen, true);
  FIELD(bool, autoReward, true);  // gives without being asked

  // --- Rankings and seasons
  FIELD(int, rankingID);
  FIELD(int, season);
  FIELD(List<ItemRank>, ranks);  // of the duel ladder, which is item -26
  FIELD(int, globvarID);         // a number that the server counts for all players
  FIELD(ConditionValue<int64_t>, globvarMinLongValue);
};
