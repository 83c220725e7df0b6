#pragma once
// How far a player has come on a map. What a run has reached and the ids of the map's reward groups are in its unit,
// and a skip repeats the best run.
#include <string>
#include <vector>

#include "rules/Verdict.h"

class Owner;
struct AddItemGroup;
struct ResourceMap;

struct Best {
  enum Unit { WIN, PERCENT, WAVE } unit;  // percent of what there is to beat
  int reached;                            // 0 for nothing
  bool isWon;
};
Best BestOf(const Owner& owner, const ResourceMap& map);
std::string TextOf(const Best& best, const ResourceMap& map);  // "Easy: your best is wave 2"

Best::Unit UnitOf(const ResourceMap& map);
int MostOn(const ResourceMap& map);  // in that unit
bool IsRewardedByDamage(const ResourceMap& map);
// What a run earns that has come so far, the highest first: the one group that it has reached or, where they add up,
// all of them.
std::vector<const AddItemGroup*> RewardsOf(const ResourceMap& map, int reached);

Verdict MaySkip(const Owner& owner, const ResourceMap& map);  // a map that has been cleared, for its tickets
int64_t TicketsToSkip(const ResourceMap& map, int64_t runs);
