#pragma once
// Whether the player can pay for a recipe.
//
//   btCraft->SetInteractable(CraftAvailable(recipe, count) == BlockCraftReason::NONE);
#include <cstdint>

#include "engine/base/Enum.h"

struct ResourceItem;

ENUM(BlockCraftReason, NONE, NULL_ITEM, NOT_ENOUGH_MATERIAL, NOT_ENOUGH_CASH, NOT_ENOUGH_GAME_MONEY)

// The first thing that is missing: materials come before the price, which is in rubies or else in coins. On screens
// where the player picks weapons, equipment, skins, orbs or seals, all that is picked counts for each such material;
// with -1 it is what could be picked.
BlockCraftReason CraftAvailable(const ResourceItem* recipe, int64_t craftCount = 1,
                                int64_t registeredMaterialCount = -1);

// What a "max" button chooses: at least 1, even when that cannot be paid.
int GetMaxCraftCount(const ResourceItem& recipe);
