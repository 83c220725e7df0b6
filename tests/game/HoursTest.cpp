// What an hour brings: docs/balance.md, and what the check of rows takes for granted.
#include "game/tour/Hours.h"

#include <fmt/format.h>

#include <fstream>
#include <sstream>

#include "core/ItemIDs.h"
#include "data/AddItems.h"
#include "data/ResourceMap.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "tests/Playing.h"
#include "tools/checks/Pace.h"

namespace {

std::string Table() {
  std::ifstream file("docs/balance.md");
  return HoursIn({std::istreambuf_iterator<char>(file), {}});
}

TEST(Hours, NobodyDefeatsMoreThanTheCheckOfRowsExpects) {
  const double kills = HuntFor(2, {reedBank}, 60).kills;
  EXPECT_LE(kills, mostKillsAnHour);
  EXPECT_GE(kills, mostKillsAnHour / 2);
}

TEST(Hours, WhatHasNoEndBringsNoMoreRubiesThanARaid) {
  constexpr double luck = 2;  // of one hour: a drop or two of six; tools/check holds the rows to their average
  Session game;
  double ofARaid = 0;
  for (const AddItem& line : ResourceMap::Get(kilnLord)->addItemGroups.begin()->addItems.Values())
    if (line.id == ItemIDs::RUBY) ofARaid = line.count;
  std::istringstream lines(Table());
  int endless = 0;
  for (std::string line; std::getline(lines, line);) {
    std::istringstream row(line);
    std::vector<std::string> cells;
    for (std::string cell; std::getline(row, cell, '|');) cells.push_back(cell);
    if (cells.size() < 6 || cells[5].find_first_not_of(' ') != std::string::npos) continue;
    endless++;
    EXPECT_LE(std::stod(cells[3]), luck * ofARaid) << line;
  }
  EXPECT_GT(endless, 20);
}

TEST(Hours, HaveEveryPlace) {
  Session game;
  const std::string table = Table();
  for (const Pastime& pastime : Pastimes(60))
    EXPECT_NE(table.find(fmt::format("\n| {} |", pastime.name)), table.npos) << pastime.name << ": ./play hours";
}

}  // namespace
