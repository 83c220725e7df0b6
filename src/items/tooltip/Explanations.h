#pragma once
// What the tooltip says about items and buffs, as markup.
#include <string>

#include "net/messages/Names.h"

// The description, then what it gives when owned, when worn and by awakening. Orbs, tamas and seals have none of it:
// their own screens explain them. Weapons have no description.
std::string GetTooltipText(const network::TItem& item);

std::string GetBuffTitle(const network::TBuff& buff);  // "Warm tea (5m)"
