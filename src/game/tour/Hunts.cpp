/*
 * Measures what a minute of automatic hunting brings on a field, writes it as cells of a table,
 * and reads such a table back to find fields that pay no better than the one before. The reader
 * counts columns, so it has to change together with the cells.
 */
#include "game/tour/Hunts.h"

#include <fmt/format.h>

#include <array>
#include <set>
#include <sstream>

#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "data/AddItems.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/frame/DeviceClock.h"
#include "game/autoplay/Fighter.h"
#include "server/model/Items.h"
#include "server/model/Scores.h"

static std::set<int> GoodsOf(const ResourceMap& field) {
  // A set, so that goods dropped by several monsters are counted once. Kinds are numbered from 1.
  std::set<int> goods;
  for (int kind = 1; kind <= field.monsterID.Count(); kind++) {
    for (const AddItem& drop : ResourceUnit::Get(field.monsterID.Get(kind))->dropAddItems) goods.insert(drop.id);
  }
  return goods;
}

static Earnings Owned(const std::set<int>& goods) {
  Earnings owned{.experience = double(ScoreOf(MyAccount(), RankingIDs::PLAYER_EXP).value_or(0)),
                 .coins = double(CountOf(MyAccount(), ItemIDs::COIN))};
  for (int id : goods) owned.goods += double(CountOf(MyAccount(), id));
  return owned;
}

Earnings EarnOn(const Bout& field) {
  constexpr int minutes = 20;
  Session game({.as = "beginner", .at = field.day});
  Arrive(field);
  const std::set<int> goods = GoodsOf(*ResourceMap::Get(field.mapID));
  const Earnings before = Owned(goods);
  const double end = DeviceTime() + minutes * 60;
  Fight("the end of the hunt", [&] { return DeviceTime() >= end; }, 2 * minutes * 60, Fighter::Watches);
  const Earnings after = Owned(goods);
  return {(after.experience - before.experience) / minutes, (after.coins - before.coins) / minutes,
          (after.goods - before.goods) / minutes};
}

std::string CellsOf(const Bout& field, const Earnings& earned) {
  // If the level needs 9,000 and a minute brings 300, the last cell says 30.
  const double needed = double(GameData::Get().GetEXP(LevelOf(field) - 1));
  return fmt::format("{:.0f} | {:.0f} | {:.0f} | {:.0f} |", earned.experience, earned.coins, earned.goods,
                     needed / earned.experience);
}

std::vector<std::string> StepsBack(const std::string& table) {
  std::vector<std::string> found;
  // Without the heading the text is empty, and nothing is found.
  std::istringstream lines(table.substr(std::min(table.find(huntsHeading), table.size())));
  std::array<double, 3> before{};
  for (std::string line; std::getline(lines, line) && !line.starts_with("##");) {
    std::istringstream cells(line);
    std::vector<std::string> words;
    for (std::string cell; std::getline(cells, cell, '|');) words.push_back(cell);
    // The bar at the start of a row makes an empty first word, so words[1] is the first cell.
    // Without a digit there, it is no field's row.
    if (words.size() < 7 || words[1].find_first_of("0123456789") == words[1].npos) continue;
    constexpr double luck = 1.1;
    const std::array<double, 3> earned{std::stod(words[4]), std::stod(words[5]), luck * std::stod(words[6])};
    for (size_t i = 0; i < earned.size(); i++) {
      // Equal counts as a step back. After 100 goods, 92 pass as 101.2, while 90 are reported as
      // 99.
      if (earned[i] > before[i]) continue;
      found.push_back(fmt::format("{}: {} after {}", words[2], earned[i], before[i]));
    }
    // Takes the allowance for luck out again, or it would raise the bar for the next field.
    before = {earned[0], earned[1], earned[2] / luck};
  }
  return found;
}
