#pragma once
// More marks beside MapObject, for those who build a map.
#include <string>
#include <vector>

#include "engine/object/Node.h"

// On a node with a BoxCollider
class MapObstacle : public Component {
  FIELDS(Component)
 public:
  virtual Color GizmoColor() const { return {1, 0, 0, 1}; }
  virtual std::string Dump() const;  // its bounds in the world, as JSON
};

class MapSpawner : public Component {
  FIELDS(Component, unitID, cnt, spawnCnt, interval, initSpawn, regen, offset, spawnAt, teamTag, mapIDs, checkPlayer,
         checkRange, stage, exclusiveUnitIDs)
 public:
  int unitID = 0, cnt = 1, spawnCnt = 3;
  float interval = 3;  // seconds
  bool initSpawn = true, regen = true;
  int offset = -1;
  std::string spawnAt;
  int64_t teamTag = 0;
  std::vector<int> mapIDs;
  bool checkPlayer = false;  // only with a player within
  float checkRange = 5;
  int stage = 0;
  std::vector<int> exclusiveUnitIDs;

  virtual Color GizmoColor() const { return {0, 0, 1, 1}; }
};
