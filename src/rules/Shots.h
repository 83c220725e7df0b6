#pragma once
// How many shots one use of a skill throws.
#include "net/messages/Names.h"
struct ResourceSkill;

// `ofUnit` are those that its unit throws in addition, whatever it throws.
int ShotsOfSkill(const ResourceSkill& skill, int level, int ofUnit);
// With those that the weapon's options add; null for a weapon without.
int CountShots(const ResourceSkill& skill, int level, int ofUnit, const network::TItemShurikenOption* options,
               const network::TItemUltimateShurikenOption* ultimate);
