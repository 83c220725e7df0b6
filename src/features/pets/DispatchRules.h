#pragma once
// The player's dispatch slots, and what they will bring. What is really given the server says when a pet comes home.
#include <optional>
#include <vector>

#include "features/pets/PetRules.h"

struct Dispatch {
  ItemPtr pet;
  const ResourceMap* map;  // null when the tables lack it
  int mapID;
  uint32_t startedAt;  // 0 while it only waits to be sent

  DispatchWork Work() const;  // until now
};
std::optional<Dispatch> DispatchInSlot(int slot);  // nothing for an empty one

struct DispatchReward {
  int dataID;
  float amount;
  float perMinute = 0;  // only of rubies, coins and the three kinds of experience, which come first
};
std::vector<DispatchReward> EstimateRewards(const ResourceItem& pet, const ResourceMap& map, const DispatchWork& work);

// --- Who can go

// Each is -1 to have the largest first, 1 for the smallest, 0 not to sort by it. Equals stay in the order of all pets.
struct DispatchOrder {
  int grade = -1, level = -1, closeness = -1;
};
ItemList DispatchCandidates(DispatchOrder order);
