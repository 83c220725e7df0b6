#pragma once
#include "rules/WeaponUse.h"

struct EdgeUnit;
struct ResourceSkill;
namespace network {
class TItem;
}

constexpr int bareHands = 1001;  // the skill of who has no weapon

// The weapon in hand from which that skill comes, or which charges it; null when there is none.
const network::TItem* WeaponOf(const EdgeUnit& attacker, const ResourceSkill* skill);
