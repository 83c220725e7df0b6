#pragma once
// What all owned items of a type add to the player's stats, just by being owned.
#include <optional>

#include "data/ResourceItem.h"

struct PassiveStats {
  int ownedCount = 0;
  std::vector<std::pair<UnitStat, float>> totals;  // plain stats, percentages, then the same of those on top
};
PassiveStats SumPassiveStats(ItemType type, std::optional<Tag> tag = {});

// The link is "Popup_PassiveStats:TYPE" or "Popup_PassiveStats:TYPE:TAG".
void ShowPassiveStats(std::string_view title, ItemType type, std::optional<Tag> tag = {});
