#pragma once
// Titles are listed by the map on which they are earned.
#include <array>

#include "features/closet/SkinRules.h"

struct ResourceAchievement;
struct ResourceMap;

struct TitleGroup {
  const ResourceMap* map;
  ItemRows titles;
};

struct TitleData {
  enum List { NORMAL, HARD, WORLD, WORLD_HARD, DUNGEON, LISTS };
  TitleData();

  std::array<std::vector<TitleGroup>, LISTS> groups;
  ItemRows others;                 // that no map gives; only owned ones
  int gotCount = 0, maxCount = 0;  // the second leaves out those that no map gives
};

float GetGoalShare(const ResourceAchievement& goal);  // from 0 to 1

// Of the chain of achievements that ends in this one, the first whose reward is not taken.
struct ChainStep {
  const ResourceAchievement* goal;
  int step = 1, steps = 1;
};
ChainStep GetChainStep(const ResourceAchievement& last);

std::string GetTitleStatText(const ResourceItem& title);  // while it is owned, and while it is worn
