#pragma once
// What is where on the field. Colliders in files name these: physicsLayer="Wall"
#include "engine/base/Enum.h"

ENUM(FieldLayer,
     Default,           // hides who stands behind it; and areas that notice the player's unit
     Wall,              // stops everything
     SkillThroughWall,  // stops units, but no skills
     PlayerWall,        // stops players only
     Unit,              // where a unit can be hit
     Feet,              // of the player's unit: what walls stop
     Skill)

// Says which of them meet; the first call counts.
void SetUpFieldLayers();
