#pragma once
// Ghost trails and glitter, which buffs and skills ask for: fading copies that a body or a shot leaves behind, and
// pulses of colour on it. Neither is seen while power is saved.
#include <cstdint>

class MovableUnit;
class Node;
struct ResourceBuff;
struct ResourceSkill;

namespace CustomEffectManager {

// What a buff does to its unit. A unit has one glitter at a time: the newest.
void AddToUnit(MovableUnit& unit, const ResourceBuff& resBuff, uint32_t buffID);
void RemoveFromUnit(MovableUnit& unit, uint32_t buffID);

// What the skill and the buffs of its sender do to one shot, until that goes back to the pool.
void AddToSkill(Node& shot, const ResourceSkill& resSkill, const MovableUnit& sender);

}  // namespace CustomEffectManager
