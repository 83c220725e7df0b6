#pragma once
// The nodes of the realm tree take seals. Only the first one of a node has a price; one that is replaced comes back.
#include "rules/Bill.h"

struct ResourceItem;

bool Fits(const ResourceItem& seal, const ResourceItem& node);
Bill SealBill(const ResourceItem& node);
Verdict MaySetSeal(const Owner& owner, const ResourceItem& seal, const ResourceItem& node);
