#pragma once
#include "shell/items/ItemRules.h"

// The skin turns into its next tier, and the stats of that come one by one.
void ShowPromotion(const ItemPtr& before, const ItemPtr& after);
