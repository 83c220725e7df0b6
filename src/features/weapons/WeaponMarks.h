#pragma once
// What draws the player's eye to weapons: the mark of one that is new, and the badge of the weapon list.
struct ResourceItem;
namespace network {
class TItem;
}

// The player has got it for the first time and not seen it since; with `andOldItem` this counts as seeing it.
bool CheckNewItem(const ResourceItem& weapon, bool andOldItem = true);

bool HasOptionPoints(const network::TItem& weapon);  // of its awakening, unspent
bool HasUpgradableWeapon();                          // has some, or can pay for its next level or its promotion
