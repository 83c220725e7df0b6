#pragma once
// The pages of the realm tree. A node's record has a count once it is unlocked, and its seal.
#include <map>
#include <string>
#include <vector>

#include "shell/items/ItemRules.h"

struct GroupDataSet {
  const ResourceItem* resRootNode = nullptr;
  std::vector<const ResourceItem*> resNodes;
};
std::map<int, GroupDataSet> GetRealmPages();  // by their number, from 1

// --- One node
const ResourceItem* GetSealOn(const ResourceItem& node);  // null for none
int GetMinimumSealGrade(const ResourceItem& node);
ItemList GetFittingSeals(const ResourceItem& node, int grade = 0);                 // the player's; 0 is any grade
ItemList GetOwnedSeals(const std::function<bool(const ResourceItem&)>& isWanted);  // the highest data id first

// --- One page
struct NodeFamily {
  const ResourceItem* node = nullptr;
  int registered = 0, total = 0;
};
std::map<int, NodeFamily> CountFamilies(const GroupDataSet& page);

// What the seals but that of the core add up to: those whose parent holds one too, or the others. "" for nothing.
std::string GetNodeEffectsText(const GroupDataSet& page, bool areApplied);
