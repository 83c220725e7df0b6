#pragma once
#include <cstddef>
#include <cstdint>

#include "net/messages/Names.h"

namespace UnitType {
constexpr int UNKNOWN = -1, PLAYER = 0, ENEMY = 1, EVENT = 2, PET = 3, BOMB = 4;
}
namespace UnitState {  // bits
constexpr int RUNNING = 1, KNOCKBACK = 2;
}
namespace SkillIDs {  // SYNCHRONIZATION is no skill: a shot turns
constexpr int SYNCHRONIZATION = -1, ATTACK_ANIMATION = 1316, STUN_ANIMATION = 1317;
}
namespace Command {  // that a unit can be given; the client acts on none of them
constexpr int NONE = 0, SHOOT_WEAPON = 1, JUMP = 2, ZOMBIE_FIND_HUMAN = 5, IN_FOG = 6;
}

bool AreAllies(const network::TUnit& a, const network::TUnit& b);

// What UnitPartUpdated changes. Its buffs and its speed count only when they are set, all else is 0 then.
void ApplyPart(network::TUnit& unit, const network::TUnit& part);

// Whose item is drawn in an EquipSlot: that of a skin in the place of the gear or cape which it covers. -1: nobody's.
int GetSlotForSkin(const network::TUnitClothes& clothes, int originSlot);
// The item itself; null: nothing.
const network::TItem* WornItem(const network::TUnitClothes& clothes, int slot);

// The unit that stands beside a fishing player, the same for everybody: made up of the player's unit and the rod.
int64_t FishingServantID(int64_t unitID, int itemDataID);

// Which of its map's scene files everybody on this field loads.
size_t SceneFileOf(const network::TField& field, size_t fileCount);
