#pragma once
#include "rules/Verdict.h"

class Owner;
namespace network {
class TItem;
}

// Each side knows in its own way whether the item sits in another one, as tamas do, and whether it is locked.
Verdict MayDecompose(const Owner& owner, const network::TItem& item, bool isSet, bool isLocked);
