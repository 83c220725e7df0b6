#pragma once
// The next level of equipment, stats and relics: whether it can be had, for what price and by what chance.
#include <algorithm>
#include <optional>

#include "net/messages/Names.h"
#include "rules/Bill.h"

struct ResourceItem;

Verdict MayGrow(const ResourceItem& row);                           // at all: some have no levels, or grow by orbs
Verdict MayRaise(const Owner& owner, const network::TItem& item);   // by a level, now
bool CanLevelUp(const Owner& owner, const network::TItem& item);    // as far as levels and costs go, for red dots
Verdict MayExtend(const Owner& owner, const network::TItem& item);  // beyond its highest level

enum class NextStep { LEVEL, CAP, NONE };  // below its cap, at one that can be raised, at the last one
NextStep NextStepOf(const network::TItem& item);

Verdict MayAfford(const Owner& owner, const Bill& bill);  // MayPay in the words of the tabs for gear

Bill LevelUpBill(const ResourceItem& row, int level);
Bill ExtensionBill(const ResourceItem& row, int level);
Bill NextBill(const network::TItem& item);  // of its next step

// In percent. Boosters raise it, and after so many failures success is certain.
struct LevelUpChance {
  explicit LevelUpChance(const network::TItem& item);

  float base = 0, perBooster = 0, top = 100;
  std::optional<int> failuresLeft;

  bool IsCertain() const { return failuresLeft && *failuresLeft < 1; }
  float With(int boosters) const { return IsCertain() ? 100 : std::min(top, base + perBooster * float(boosters)); }
  int MostBoosters() const;  // that are of use
};

struct RelicChance {  // in percent, too
  RelicChance(const ResourceItem& relic, int level);

  float base, bonus;  // on top for who has the premium set
};
