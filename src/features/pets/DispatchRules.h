#pragma once
// The player's dispatch slots, and what they will bring. What is really given the server says when a pet comes home.
#include <optional>
#include <vector>

#include "features/pets/PetRules.h"

struct Dispatch {
  ItemPtr record;  // of the slot; it is of no time while the pet only waits to be sent
  ItemPtr pet;
  const ResourceMap* map;  // null when the tables lack it
};
std::optional<Dispatch> DispatchInSlot(int slot);  // nothing for an empty one

struct DispatchEstimate {
  float cash = 0, coin = 0, exp = 0, worldExp = 0, realmExp = 0;
  std::vector<std::pair<int, float>> others = {};  // data ids and amounts, as the map lists them
  int minutes = 0;
  int64_t endsAt = 0;  // when the closeness is used up
  bool isRewarding = false;
};
// Until now, or in a minute. `pet` is the slot's record.
DispatchEstimate EstimateRewards(const network::TItem& pet, const ResourceMap& map, bool perMinute);

// --- Who can go

// Each is -1 to have the largest first, 1 for the smallest, 0 not to sort by it. Equals stay in the order of all pets.
struct DispatchOrder {
  int grade = -1, level = -1, closeness = -1;
};
ItemList DispatchCandidates(DispatchOrder order);
