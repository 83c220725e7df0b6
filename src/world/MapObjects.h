#pragma once
// Marks that those who build a map put into its file, each with the colour in which an editor draws it.
#include <string>
#include <vector>

#include "engine/object/Node.h"

// A point with a name: <MapObject key="Home" position="0 -6"/>
class MapObject : public Component {
  FIELDS(Component, key)
 public:
  std::string key;

  static MapObject* Find(std::string_view key);  // in the scene, inactive ones too; null when there is none
  virtual Color GizmoColor() const { return {0, 1, 0, 1}; }
};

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
