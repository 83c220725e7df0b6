#pragma once
// The moonlight tower's keys, and how high the player has climbed.

struct ResourceMap;

struct TowerKeys {
  int count = 0;  // with those that have come back since the server last said so
  int limit = 0;
  int secondsToNext = 0;
};
TowerKeys GetTowerKeys(const ResourceMap& tower);

int GetHighestFloor(const ResourceMap& tower);  // that was cleared
