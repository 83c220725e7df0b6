#pragma once
// The screens on which the player picks the pieces that a recipe takes. `picked` hears their ids.
#include <cstdint>
#include <vector>

#include "engine/object/OwnedCall.h"

using Picked = OwnedCall<const std::vector<int64_t>&>;

// Popup_RegisterEquipment: of this family and at least this level
void PickEquipment(int targetParentID, int targetLevel, int requiredCount, std::vector<int64_t> except, Picked picked);
// Popup_Select_Weapon: an id comes once for each copy; null when the player cancels
using PickedWeapons = OwnedCall<const std::vector<int64_t>*>;
void PickWeapons(int targetMaterialParentID, int64_t targetCount, PickedWeapons picked);
