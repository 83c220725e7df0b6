#pragma once
// The moonlight tower's keys, and how high the player has climbed.
#include "shell/items/ItemRules.h"

struct ResourceMap;

struct TowerPremium {
  int bonusCount = 0;      // more keys
  float bonusPercent = 0;  // more in each chest
  ItemPtr first;           // of the passes that the player has; null without any
};
TowerPremium GetTowerPremium();

struct TowerKeys {
  int count = 0;  // with those that have come back since the server last said so
  int limit = 0;
  int secondsToNext = 0;
};
TowerKeys GetTowerKeys(const ResourceMap& tower);

int GetHighestFloor(const ResourceMap& tower);  // that was cleared
