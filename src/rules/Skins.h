#pragma once
// Skins rise through the tiers of their line, of which a player has one.
#include "rules/Bill.h"

struct ResourceItem;

int64_t CountOfLine(const Owner& owner, const ResourceItem& skin);
Bill PromotionBill(const ResourceItem& skin);
Verdict MayPromoteSkin(const Owner& owner, const ResourceItem& skin);
Verdict MayCraftSkin(const Owner& owner, const ResourceItem& skin);
