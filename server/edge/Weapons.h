#pragma once
#include <optional>

#include "net/messages/Names.h"
#include "rules/WeaponUse.h"

class EdgeRoom;
struct EdgeUnit;
struct ResourceSkill;

constexpr int bareHands = 1001;  // the skill of who has no weapon

// The weapon in hand from which that skill comes, or which charges it; null when there is none.
const network::TItem* WeaponOf(const EdgeUnit& attacker, const ResourceSkill* skill);

// What the training ground lends, as its client has raised it there. Nothing is won by it.
std::optional<network::TItem> LentWeapon(const EdgeRoom& room, const EdgeUnit& attacker,
                                         const network::UnitAttacked& report);
