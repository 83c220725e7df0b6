#pragma once
// What draws the player's eye to weapons: the mark of one that is new, and the badge of the weapon list.
struct ResourceItem;
namespace network {
class TItem;
}

// The player has got it for the first time and not seen it since; with `andOldItem` this counts as seeing it.
bool CheckNewItem(const ResourceItem& weapon, bool andOldItem = true);

bool HasOptionPoints(const network::TItem& weapon);  // of its awakening, unspent

// Such points wait; or a level or a promotion, if the player carries it: some other weapon can always be raised.
bool IsWorthRaising(const network::TItem& weapon);
bool HasUpgradableWeapon();  // one that is
