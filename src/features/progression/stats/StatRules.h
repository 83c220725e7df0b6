#pragma once
// Which stats the player sees, what more of them costs, and how they are bought. Locks: rules/StatGrowth.h.
#include <cstdint>
#include <functional>
#include <string>

#include "rules/StatGrowth.h"

class Component;

StatStanding MyStanding();
int StoredLevel(const ResourceItem& stat);  // 1 when nothing is bought
int CurrencyOfFamily(int family);

// --- The tables of the three families
StatList GetStatRows(int family);  // open ones, locked ones, finished ones; before them perhaps the exchange
std::string GetLockReasons(const ResourceItem& stat);  // a line each; "" when it is open

std::string GetRaisedStatName(const ResourceItem& stat);
std::string GetStatValueText(const ResourceItem& stat, int level, const char* format = "{0:###0.##}{1}");

// The levels that one press gathers
struct StatBatch {
  int count = 0;
  int64_t price = 0;

  // The first unit is taken whatever it costs, a later one only when it can be paid whole. A unit below 0 is as many
  // levels as can be paid, but at least one.
  void Add(const ResourceItem& stat, int level, int unit, int64_t goods);
};

int GetExchangeCount(int64_t gold, int64_t price);

// `done` is always called, also when the asker has closed.
void RaiseStat(Component* asker, int statID, int count, std::function<void(bool hasWorked)> done = {});

// --- Badges: the price of a next level is there, also for a stat that is locked
bool IsGoldStatUpgradable();
bool IsLevelStatUpgradable();
bool IsOniGemStatUpgradable();
