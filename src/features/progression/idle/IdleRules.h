#pragma once
// What the player earns without playing: in the plaza, and while the game is closed. The server grants it; these
// foretell it.
#include <string>
#include <vector>

#include "data/AddItems.h"
#include "data/ResourceManager.h"

std::vector<const ResourceAchievement*> RunningAchievementsOf(Tag tag);  // by the world server's clock

struct ExpectedReward {
  const ResourceItem* item;
  double amount = 0;
  bool isByChance = false;
};
using ExpectedRewards = std::vector<ExpectedReward>;
ExpectedRewards ExpectAfkRewards(const AddItems& lines, float efficiency);  // a minute's
ExpectedRewards ExpectOfflineRewards(const AddItems& lines, int minutes);

int GetOfflineMinutes();  // since the chest was emptied, without a limit; 0 when there is no chest
