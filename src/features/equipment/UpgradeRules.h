#pragma once
// For both screens that upgrade. What an upgrade needs, and whether a server allows it: rules/LevelUp.h.
#include <string>
#include <vector>

#include "net/messages/Names.h"
#include "rules/Verdict.h"

struct ResourceItem;

// Whether the upgrade tab offers the next level, or a higher cap.
Verdict CanUpgrade(const network::TItem& item);
Verdict CanExtend(const network::TItem& item);

int MostBoosters(const network::TItem& item);  // of use for the next level, of those that the player owns

struct UpgradeGuide {
  std::string title;
  std::vector<std::string> tabs, pages;
};
UpgradeGuide GetUpgradeGuide(const ResourceItem* row);
