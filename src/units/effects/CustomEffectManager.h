#pragma once
// Ghost trails and glitter, which buffs and skills ask for: fading copies that a body or a shot leaves behind, and
// pulses of colour on it. Neither is seen while power is saved.
#include <cstdint>

class MovableUnit;
class ShotSkill;
struct AddGhostTrail;
struct AddGlitter;

namespace CustomEffectManager {

// While its buff lasts. A unit has one glitter at a time: the newest.
void AddGhostTrailToUnit(const AddGhostTrail& addGhostTrail, MovableUnit& unit, uint32_t buffID);
void AddGlitterToUnit(const AddGlitter& addGlitter, MovableUnit& unit, uint32_t buffID);
void RemoveGhostTrailFromUnitByBuff(MovableUnit& unit, uint32_t buffID);
void RemoveGlitterFromUnitByBuffID(MovableUnit& unit, uint32_t buffID);

// Until the shot goes back to the pool.
void AddGhostTrailToSkill(const AddGhostTrail& addGhostTrail, ShotSkill& shotSkill);
void AddGlitterToSkill(const AddGlitter& addGlitter, ShotSkill& shotSkill);

}  // namespace CustomEffectManager
