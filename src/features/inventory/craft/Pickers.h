#pragma once
// The screens on which the player picks the pieces that a recipe takes. `picked` hears their ids, unless it is
// cancelled.
#include <cstdint>
#include <vector>

#include "engine/object/OwnedCall.h"

using Picked = OwnedCall<const std::vector<int64_t>&>;

// Popup_RegisterEquipment: of this family and at least this level
void PickEquipment(int targetParentID, int targetLevel, int requiredCount, std::vector<int64_t> except, Picked picked);
// Popup_Select_Weapon: an id comes once for each copy
void PickWeapons(int targetMaterialParentID, int64_t targetCount, Picked picked);
