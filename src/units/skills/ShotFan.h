#pragma once
// The shots of one use of a skill: how many, how they spread, when they start. All of it comes from the seed, so that
// every client throws the same ones.
#include <vector>

#include "engine/base/Math.h"

struct ResourceItem;
struct ResourceSkill;
struct WeaponOptions;

struct FannedShot {
  Vec2 offset;      // from where the unit throws
  float angle = 0;  // radians off the direction of the throw
  float delay = 0;  // seconds
  int seed = 0;     // of its own draws
};

struct Throw {
  const ResourceSkill& resSkill;
  const ResourceItem* resItem = nullptr;  // the weapon
  int level = 1;
  Vec2 dir;
  int seed = 0;
  const WeaponOptions& options;
  int unitShotCnt = 0;  // that the unit throws in addition, whatever it throws
};
std::vector<FannedShot> FanOut(const Throw& use);
