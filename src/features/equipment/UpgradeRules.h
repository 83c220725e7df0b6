#pragma once
// What the next level of a piece costs and how likely it is, for both screens that upgrade.
#include "items/cells/Cell_Cost.h"
#include "shell/items/ItemRules.h"

enum class UpgradeState { UPGRADE, EXTEND, FULL };  // below its cap, at a cap that can be raised, at the last one
// Their names end the keys "Popup_UpgradeEquipment_Alert_".
ENUM(UpgradeBlock, NONE, NOT_ENOUGH_MATERIAL, NOT_ENOUGH_CASH, NOT_ENOUGH_GAME_MONEY, NOT_ENOUGH_DURABILITY, NULL_ITEM,
     MAX_LEVEL)

struct UpgradeOffer {
  UpgradeOffer(const network::TItem& item, const ResourceItem& row);

  UpgradeState state;
  std::vector<ItemCost> costs;  // of the upgrade or the extension: rubies, gold, materials
  int wear;                     // the durability that an attempt takes
  bool lacksDurability;
  bool CanPay() const { return std::ranges::all_of(costs, &ItemCost::IsEnough); }
  UpgradeBlock WhyNot() const;  // of several reasons the cap comes first, then money, materials, durability

  // --- The chance, in percent
  const ResourceItem* booster;  // null when there is none for this piece
  float base, perBooster, top;
  std::optional<int> failuresLeft;  // until success is certain
  bool IsCertain() const { return failuresLeft && *failuresLeft < 1; }
  float Chance(int boosters) const { return IsCertain() ? 100 : std::min(top, base + perBooster * float(boosters)); }
  int MostBoosters() const;  // that the player owns and that are of use
};

std::vector<ItemCost> GetLevelUpCosts(const ResourceItem& row, int level);
ItemCost GetExtensionCost(const ResourceItem& row, int level);
std::string GetAlertKey(UpgradeBlock reason);

struct UpgradeGuide {
  std::string title;
  std::vector<std::string> tabs, pages;
};
UpgradeGuide GetUpgradeGuide(const ResourceItem* row);
