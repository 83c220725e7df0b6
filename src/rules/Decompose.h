#pragma once
#include "net/messages/Names.h"
#include "rules/Verdict.h"

class Owner;

// Gear in a set for duels is neither taken apart nor used up for other gear.
Verdict IsFreeForOthers(const Owner& owner, const network::TItem& item);

// Each side knows in its own way whether the item sits in another one, as tamas do, and whether it is locked.
Verdict MayDecompose(const Owner& owner, const network::TItem& item, bool isSet, bool isLocked);
