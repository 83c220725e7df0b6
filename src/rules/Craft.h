#pragma once
// What a recipe takes: an item whose materials and price are those of one craft.
#include <cstdint>
#include <vector>

#include "data/ResourceItem.h"
#include "net/messages/Names.h"
#include "rules/Bill.h"

struct Units {
  const network::TItem* item;
  int64_t count;
};

// A material may name a family. Of what the player has picked each takes what belongs to it, the one for the highest
// level first, and what then is missing comes from the material's stack.
struct CraftCosts {
  CraftCosts(const ResourceItem& recipe, int64_t times, std::vector<Units> picked);

  std::vector<Units> taken, unused;
  Bill stacks;
};
