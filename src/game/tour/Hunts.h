#pragma once
// What a minute on a hunting field brings to the plain player whom it is meant for, when he leaves everything to the
// automatic mode. A part of docs/balance.md, which ./play balance writes.
#include "game/tour/Balance.h"

struct Earnings {
  double experience = 0, coins = 0, goods = 0;
};
Earnings EarnOn(const Bout& field);

constexpr const char* huntsHeading = "What a minute of hunting brings";
constexpr const char* huntsColumns = R"(
| map | | level | experience | coins | goods | minutes to the next level |
|---|---|--:|--:|--:|--:|--:|
)";
std::string CellsOf(const Bout& field, const Earnings& earned);  // the last four

// Of the whole table, the fields that bring less experience, fewer coins or, but for luck, fewer goods than the one
// before them
std::vector<std::string> StepsBack(const std::string& table);
