#pragma once
// What merging orbs and merging seals have in common.
#include <vector>

#include "data/ResourceItem.h"
#include "net/messages/Names.h"

// The recipes with a tag, and all that they take: the first material of each names a family.
struct MergeBook {
  explicit MergeBook(Tag recipeTag);

  const ResourceItem* Recipe(int grade, int sealType = 0) const;  // null when there is none; 0 is any type

  std::vector<const ResourceItem*> recipes, materials;
  std::vector<int> grades;  // of the materials, ascending
};

network::CreateItem ToMerge(const ResourceItem& recipe, int64_t count, const std::vector<int64_t>& materialIDs);

// In percent, cut to two decimals; 0 when nothing has a weight.
float GetSpecialChance(const ResourceItem& recipe);
std::vector<std::pair<int, float>> GetChancesByGrade(const ResourceItem& recipe);  // in the order of the results
