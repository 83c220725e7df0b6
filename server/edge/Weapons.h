#pragma once
// What a weapon's awakenings and options make of its hits.
struct EdgeUnit;
struct ResourceSkill;
namespace network {
class TItem;
}

constexpr int bareHands = 1001;  // the skill of who has no weapon

// The weapon in hand from which that skill comes, or which charges it; null when there is none.
const network::TItem* WeaponOf(const EdgeUnit& attacker, const ResourceSkill* skill);

struct WeaponForce {
  float damage = 1;   // times the usual
  float defense = 1;  // the share of the target's that counts
  float heal = 0;     // the share of the attacker's health that a defeat gives back
};
WeaponForce ForceOf(const network::TItem* weapon, const ResourceSkill* skill);
