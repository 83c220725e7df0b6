#pragma once
// What draws the player's eye to weapons: dots, and the badge of the weapon list.
#include "net/messages/Names.h"

namespace Weapons {
bool HasNew(const network::TItem& weapon);  // option points of its awakening, unspent
bool HasNew();                              // one that has some, or whose next level or promotion can be paid
}  // namespace Weapons
