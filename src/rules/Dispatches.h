#pragma once
// Pets that are sent to a map which lies behind the player's last conquest. What they do there: PetNumbers.h.
#include "net/messages/Names.h"
#include "rules/Verdict.h"

class Owner;
struct ResourceItem;
struct ResourceMap;

bool DoesErrands(const ResourceItem& pet);  // the others fight
Verdict MayWorkOn(const Owner& owner, const ResourceItem& pet, const ResourceMap& map);
// Into one of the player's slots, in place of who waits there
Verdict MayPlace(const Owner& owner, const network::TItem& pet, const ResourceMap& map, int slot);
Verdict MaySetOff(const network::TItem& pet);

int RemainingConquest(const Owner& owner, const ResourceMap& map);  // of one that has begun
