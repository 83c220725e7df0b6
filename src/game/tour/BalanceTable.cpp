// docs/balance.md
#include <fmt/format.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <map>
#include <memory>
#include <sstream>
#include <stdexcept>
#include <system_error>

#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "game/autoplay/Steps.h"
#include "game/tour/Balance.h"
#include "game/tour/Hours.h"
#include "game/tour/Hunts.h"
#include "server/edge/Stats.h"

namespace {

constexpr const char* table = "docs/balance.md";
constexpr const char* head =
    R"(# Balance

What becomes of the players whom a place is meant for, at its level. There are four, and the first part has their
strength:

- a **plain** one has trained with what the way there pays, and wears nothing worth mentioning.
- a **newcomer** has also worn and raised what drops, quests and mail gave by then, and has never spent a ruby. The Easy
  raids are for him.
- a **wayfarer** has also drawn and bought what the rubies gave by then.
- a **settler** has besides taken the first steps of all that goes on behind the last field: a transcendent weapon, relics,
  orbs, the realm tree, the rings of the sun, an ultimate pet.

Who watches leaves everything to the automatic mode, in the better of its two ways; who plays steps out of marked ground
and presses skills on the way. The health is what is left at the end, and the time that of the boss, if there is one.

On a hunting field, with some residents around, the health is the least of a minute, on average. Beside it stands the
share of seconds in which at least three monsters are in the free middle of the screen, and how far one walks in a minute,
in widths of the screen.

The last part is the way from the first field to the end: what a minute of watching brings on each. Experience and coins
only rise; goods have their luck.

`./play balance` fights all of these and writes this table; a test fights some of them.
)";
constexpr const char* playersHeading = "Who comes";
constexpr const char* playersColumns = R"(
| level | plain: power | attack | health | newcomer: power | attack | health | wayfarer: power | attack | health | settler: power | attack | health |
|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|
)";
constexpr const char* fieldColumns = R"(
| map | | level | for a | watching | health | 3 in view | walks | playing | health | 3 in view | walks |
|---|---|--:|---|---|--:|--:|--:|---|--:|--:|--:|
)";
constexpr const char* columns = R"(
| map | | level | for a | watching | health | boss | playing | health | boss |
|---|---|--:|---|---|--:|--:|---|--:|--:|
)";

bool IsField(const Bout& bout) { return ResourceMap::Get(bout.mapID)->type == MapType::DUNGEON; }

std::string FieldCells(const Fought& fought) {
  return fmt::format("{} | {} % | {} % | {} |", fought.hasWon ? "lives" : "falls", fought.health, fought.lively,
                     fought.walked);
}

std::string Cells(const Fought& fought) {
  const std::string boss = fought.dealt >= 0 ? fmt::format("{} %", fought.dealt) : "";
  return fmt::format("{} in {:.0f} s | {} % | {} |", fought.hasWon ? "wins" : "loses", fought.seconds, fought.health,
                     boss);
}

std::string NameOf(const Bout& bout) {
  const ResourceMap& map = *ResourceMap::Get(bout.mapID);
  if (bout.floor > 0) return fmt::format("{}, floor {}", std::string(map.name), bout.floor);
  return std::string(map.name) + (map.difficulty.empty() ? "" : ", " + std::string(map.difficulty));
}

// --- Several fight side by side, each in a process of its own, and hand over a line for each row as it is done.

constexpr char between = '\t';

const char* NameOf(Hero hero) {
  constexpr const char* names[] = {"plain player", "newcomer", "wayfarer", "settler"};
  return names[size_t(hero)];
}

std::string LineOf(const Bout& bout, size_t place) try {
  const Fought watching = Watch(bout), playing = PlayWell(bout);
  const std::string cells =
      IsField(bout) ? FieldCells(watching) + ' ' + FieldCells(playing) : Cells(watching) + ' ' + Cells(playing);
  return fmt::format("{0}{1}{2}{1}{3}{1}| {4} | {5} | {6} | {7} | {8}\n", place, between, HeadingOf(bout),
                     Imbalance(bout, watching, playing), KeyOf(bout), NameOf(bout), LevelOf(bout), NameOf(HeroOf(bout)),
                     cells);
} catch (const std::exception& error) {
  return fmt::format("{0}{1}{2}{1}{3}{1}| {4} | {5} |\n", place, between, HeadingOf(bout), error.what(), KeyOf(bout),
                     NameOf(bout));
}

std::string PlayersLineOf(int level, size_t place) {
  constexpr int endOfTheRoad = 40;
  std::string cells;
  for (Hero hero : {Hero::PLAIN, Hero::NEWCOMER, Hero::WAYFARER, Hero::SETTLED}) {
    if (hero == Hero::SETTLED && level < endOfTheRoad) {
      cells += " | | |";
      continue;
    }
    Session game({.as = "beginner"});
    BecomeHero(hero, level);
    const std::vector<float> stats = StatsOf(MyAccount());
    cells += fmt::format(" {:.0f} | {:.0f} | {:.0f} |", PowerOf(MyAccount()), TotalOf(stats, UnitStat::ATTACK),
                         TotalOf(stats, UnitStat::HP));
  }
  return fmt::format("{0}{1}{2}{1}{1}| {3} |{4}\n", place, between, playersHeading, level, cells);
}

std::string HuntLineOf(const Bout& field, size_t place) {
  const Earnings earned = EarnOn(field);
  return fmt::format("{0}{1}{2}{1}{1}| {3} | {4} | {5} | {6}\n", place, between, huntsHeading, KeyOf(field),
                     NameOf(field), LevelOf(field), CellsOf(field, earned));
}

[[noreturn]] void FightSome(int worker, int workers, const std::vector<std::string>& only, int to) {
  constexpr int levels[] = {5, 8, 13, 18, 22, 30, 40, 50, 60};  // of players to tell of
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  std::vector<Bout> bouts = [] { return Session(), Bouts(); }();
  if (!only.empty()) std::erase_if(bouts, [&](const Bout& bout) { return !std::ranges::count(only, KeyOf(bout)); });
  const bool tellsOfPlayers = only.empty() || std::ranges::count(only, "players") > 0;
  for (size_t i = 0; worker == 0 && tellsOfPlayers && i < std::size(levels); i++) {
    const std::string line = PlayersLineOf(levels[i], i);
    if (write(to, line.data(), line.size()) < 0) break;
  }
  for (size_t i = size_t(worker); i < bouts.size(); i += size_t(workers)) {
    const size_t place = std::size(levels) + i;
    std::string line = LineOf(bouts[i], place);
    if (IsField(bouts[i])) line += HuntLineOf(bouts[i], bouts.size() + place);
    if (write(to, line.data(), line.size()) < 0) break;
  }
  std::exit(0);
}

const char* ColumnsOf(const std::string& heading) {
  if (heading == playersHeading) return playersColumns;
  if (heading == huntsHeading) return huntsColumns;
  return heading == fieldsHeading ? fieldColumns : columns;
}

}  // namespace

int WriteBalance(const std::vector<std::string>& only, int atOnce) {
  auto check = [](int result) {
    if (result < 0) throw std::system_error(errno, std::generic_category(), "balance");
    return result;
  };
  int ends[2];
  check(pipe(ends));
  for (int worker = 0; worker < atOnce; worker++) {
    if (check(fork()) == 0) FightSome(worker, atOnce, only, ends[1]);
  }
  close(ends[1]);

  std::map<int, std::pair<std::string, std::string>> rows;  // with their headings, by their places
  bool isBalanced = true;
  std::unique_ptr<FILE, int (*)(FILE*)> lines(fdopen(ends[0], "r"), std::fclose);
  for (char line[1000]; std::fgets(line, sizeof line, lines.get());) {
    std::istringstream words(line);
    std::string place, heading, problem, row;
    for (std::string* word : {&place, &heading, &problem}) std::getline(words, *word, between);
    std::getline(words, row);
    fmt::print("{}\n{}", row, problem.empty() ? "" : "  ^ " + problem + "\n");
    isBalanced &= problem.empty();
    rows[std::stoi(place)] = {heading, row + '\n'};
  }
  for (int status = 0; wait(&status) > 0;) {
    if (status != 0) throw std::runtime_error("balance: a worker has died, and its rows are missing");
  }
  if (!only.empty()) return !isBalanced;

  std::string text = head, heading;
  for (auto& [place, row] : rows) {
    if (std::exchange(heading, row.first) != row.first) {
      text += "\n## " + heading + "\n" + ColumnsOf(heading);
    }
    text += row.second;
  }
  std::ifstream before(table);
  const std::string kept = HoursIn({std::istreambuf_iterator<char>(before), {}});
  std::ofstream(table) << text << kept;
  const std::vector<std::string> stepsBack = StepsBack(text);
  for (const std::string& step : stepsBack) fmt::print("  ^ brings less than the field before it: {}\n", step);
  return !isBalanced || !stepsBack.empty();
}
