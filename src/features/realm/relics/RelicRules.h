#pragma once
// Relics come in lines: each is summoned, levelled by chance, and awakened into the next of its line.
#include <string>
#include <vector>

#include "shell/items/ItemRules.h"

ItemList GetOwnedRelics();  // of each line the highest

// One button for the summons of the same size: the first that the player can pay, else the last.
struct RelicSummon {
  const ResourceItem* item = nullptr;
  int64_t owned = 0, cost = 0;
  bool CanPay() const { return owned >= cost; }
};
std::vector<RelicSummon> GetRelicSummons();

bool HasRelicPremium();
const ResourceItem* GetRelicPremiumSet();  // that sells it; null for none

std::string GetRelicStatText(const ResourceItem& relic, int level);
std::string GetRelicChanceText(const ResourceItem& relic, int level);
