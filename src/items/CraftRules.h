#pragma once
// Whether the player can pay for a recipe, see rules/Craft.h.
//
//   btCraft->SetInteractable(CraftAvailable(recipe, count) == BlockCraftReason::NONE);
#include "rules/Craft.h"

BlockCraftReason CraftAvailable(const ResourceItem* recipe, int64_t craftCount = 1);  // with all that could be picked
// For screens on which the player picks the materials: weapons, equipment, skins, orbs, seals. An id comes once for
// each unit.
BlockCraftReason CraftAvailable(const ResourceItem* recipe, int64_t craftCount, const std::vector<int64_t>& pickedIDs);

// What a "max" button chooses: at least 1, even when that cannot be paid.
int GetMaxCraftCount(const ResourceItem& recipe);
