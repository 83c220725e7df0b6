#pragma once
// For both screens that upgrade. What an upgrade needs, and whether it may be: rules/LevelUp.h.
#include <string>
#include <vector>

struct ResourceItem;
namespace network {
class TItem;
}

int MostBoosters(const network::TItem& item);  // of use for the next level, of those that the player owns

struct UpgradeGuide {
  std::string title;
  std::vector<std::string> tabs, pages;
};
UpgradeGuide GetUpgradeGuide(const ResourceItem* row);
