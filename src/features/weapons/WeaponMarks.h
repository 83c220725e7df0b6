#pragma once
// What draws the player's eye to weapons: the mark of one that is new, and the badge of the weapon list.
struct ResourceItem;
namespace network {
class TItem;
}

// The player has got it for the first time and not seen it since; with `andOldItem` this counts as seeing it.
bool CheckNewItem(const ResourceItem& weapon, bool andOldItem = true);

namespace Weapons {
bool HasNew(const network::TItem& weapon);  // option points of its awakening, unspent
bool HasNew();                              // one that has some, or whose next level or promotion can be paid
}  // namespace Weapons
