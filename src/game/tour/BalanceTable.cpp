// docs/balance.md
#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <iterator>

#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "game/autoplay/Steps.h"
#include "game/autoplay/Workers.h"
#include "game/tour/Balance.h"
#include "game/tour/Hours.h"
#include "game/tour/Hunts.h"
#include "server/edge/Stats.h"

namespace {

// Relative to the directory in which the program is started.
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

An evening at level 60 is what there is for a settler of the highest level, with a duel against a resident.

On a hunting field, with some residents around, the health is the least of a minute, on average. Beside it stands the
share of seconds in which at least three monsters are in the free middle of the screen, and how far one walks in a minute,
in widths of the screen.

The last part is the way from the first field to the end: what a minute of watching brings on each. Experience and coins
only rise; goods have their luck.

`./play balance` fights all of these and writes this table; a test fights some of them.
)";
constexpr const char* playersHeading = "Who comes";
// The text begins with a line break, which makes the empty line between heading and table. The 13
// columns are the level and three for each of the four heroes, in the order of PlayersRowOf.
constexpr const char* playersColumns = R"(
| level | plain: power | attack | health | newcomer: power | attack | health | wayfarer: power | attack | health | settler: power | attack | health |
|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|
)";
// Four columns for the bout and four from each FieldCells, so a change there needs one here.
constexpr const char* fieldColumns = R"(
| map | | level | for a | watching | health | 3 in view | walks | playing | health | 3 in view | walks |
|---|---|--:|---|---|--:|--:|--:|---|--:|--:|--:|
)";
// Four columns for the bout and three from each Cells.
constexpr const char* columns = R"(
| map | | level | for a | watching | health | boss | playing | health | boss |
|---|---|--:|---|---|--:|--:|---|--:|--:|
)";

bool IsField(const Bout& bout) { return ResourceMap::Get(bout.mapID)->type == MapType::DUNGEON; }

// Ends with a bar, as Cells does, so that two of them can be set side by side and a complaint can
// follow.
std::string FieldCells(const Fought& fought) {
  return fmt::format("{} | {} % | {} % | {} |", fought.hasWon ? "lives" : "falls", fought.health, fought.lively,
                     fought.walked);
}

std::string Cells(const Fought& fought) {
  // Without a boss the cell stays empty, but it has to be there to keep the columns in place.
  const std::string boss = fought.dealt >= 0 ? fmt::format("{} %", fought.dealt) : "";
  return fmt::format("{} in {:.0f} s | {} % | {} |", fought.hasWon ? "wins" : "loses", fought.seconds, fought.health,
                     boss);
}

std::string NameOf(const Bout& bout) {
  const ResourceMap& map = *ResourceMap::Get(bout.mapID);
  if (bout.floor > 0) return fmt::format("{}, floor {}", std::string(map.name), bout.floor);
  return std::string(map.name) + (map.difficulty.empty() ? "" : ", " + std::string(map.difficulty));
}

// --- The rows. What is wrong with one stands behind it, but for the table.

constexpr const char* wrong = "  ^ ";

const char* NameOf(Hero hero) {
  // Read by the number of the enumerator, so the order must be that of Hero.
  constexpr const char* names[] = {"plain player", "newcomer", "wayfarer", "settler"};
  return names[size_t(hero)];
}

// Whatever is thrown during the fights becomes a row with the error behind the mark. So one bout
// that fails does not stop the others, and still counts as a problem.
std::string RowOf(const Bout& bout) try {
  const Fought watching = Watch(bout), playing = PlayWell(bout);
  const std::string cells =
      IsField(bout) ? FieldCells(watching) + ' ' + FieldCells(playing) : Cells(watching) + ' ' + Cells(playing);
  const std::string problem = Imbalance(bout, watching, playing);
  // The mark is written only when there is a complaint, since its mere presence makes WriteBalance
  // report a failure.
  return fmt::format("| {} | {} | {} | {} | {}{}{}", KeyOf(bout), NameOf(bout), LevelOf(bout),
                     NameOf(bout.hero.value_or(HeroOf(bout))), cells, problem.empty() ? "" : wrong, problem);
} catch (const std::exception& error) {
  return fmt::format("| {} | {} |{}{}", KeyOf(bout), NameOf(bout), wrong, error.what());
}

std::string PlayersRowOf(int level) {
  constexpr int endOfTheRoad = 40;
  std::string cells;
  for (Hero hero : {Hero::PLAIN, Hero::NEWCOMER, Hero::WAYFARER, Hero::SETTLED}) {
    // Below level 40 there are no settlers yet. Three empty cells take their place, so the row
    // keeps its 13.
    if (hero == Hero::SETTLED && level < endOfTheRoad) {
      cells += " | | |";
      continue;
    }
    // A new Session for each hero, or one would start with what the hero before him has gained.
    Session game({.as = "beginner"});
    BecomeHero(hero, level);
    const std::vector<float> stats = StatsOf(MyAccount());
    cells += fmt::format(" {:.0f} | {:.0f} | {:.0f} |", PowerOf(MyAccount()), TotalOf(stats, UnitStat::ATTACK),
                         TotalOf(stats, UnitStat::HP));
  }
  return fmt::format("| {} |{}", level, cells);
}

std::string HuntRowOf(const Bout& field) {
  const Earnings earned = EarnOn(field);
  return fmt::format("| {} | {} | {} | {}", KeyOf(field), NameOf(field), LevelOf(field), CellsOf(field, earned));
}

// Only lists the work; the fights begin when the tasks are run. The Session is needed for Bouts
// and Evening and ends with this function, so the tasks hold copies of their bouts and headings.
std::vector<Task> TasksFor(const std::vector<std::string>& only) {
  Session session;
  std::vector<Task> tasks;
  std::string last;
  auto add = [&](const std::string& heading, Task row) {
    // A heading is a task of its own, put in wherever it differs from the last. Rows of one part
    // must therefore be added one after another, or the heading would come twice.
    if (std::exchange(last, heading) != heading) tasks.push_back([=] { return "## " + heading; });
    tasks.push_back(std::move(row));
  };
  // An empty list means everything. Besides the keys of bouts it may hold "evening" and "players".
  auto isWanted = [&](const std::string& key) { return only.empty() || std::ranges::count(only, key) > 0; };
  std::vector<Bout> bouts = Bouts();
  std::erase_if(bouts, [&](const Bout& bout) { return !isWanted(KeyOf(bout)); });
  // Added after the sifting by key, so that "evening" alone brings all of its bouts.
  if (isWanted("evening")) std::ranges::copy(Evening(), std::back_inserter(bouts));
  if (isWanted("players")) {
    for (int level : {5, 8, 13, 18, 22, 30, 40, 50, 60}) add(playersHeading, [=] { return PlayersRowOf(level); });
  }
  for (const Bout& bout : bouts) add(HeadingOf(bout), [=] { return RowOf(bout); });
  // A second round, so that the hunts make a part of their own behind all the fights.
  for (const Bout& bout : bouts) {
    if (IsField(bout)) add(huntsHeading, [=] { return HuntRowOf(bout); });
  }
  return tasks;
}

// The heading comes without its "## ", just as it was given to add.
const char* ColumnsOf(const std::string& heading) {
  if (heading == playersHeading) return playersColumns;
  if (heading == huntsHeading) return huntsColumns;
  return heading == fieldsHeading ? fieldColumns : columns;
}

}  // namespace

int WriteBalance(const std::vector<std::string>& only, int atOnce) {
  std::string text = head;
  bool isBalanced = true;
  for (const std::string& line : WorkSideBySide(atOnce, [&] { return TasksFor(only); })) {
    // Everything from the mark on is cut off: "| a | b |  ^ it wins itself" goes into the table as
    // "| a | b |". Without a mark, end is npos and the whole line is kept.
    const size_t end = line.find(wrong);
    isBalanced &= end == line.npos;
    text += line.starts_with("## ") ? "\n" + line + "\n" + ColumnsOf(line.substr(3)) : line.substr(0, end) + "\n";
  }
  // A run of chosen rows leaves the file alone, as it would lose all the others. The exit code is
  // 0 when nothing was wrong, else 1.
  if (!only.empty()) return !isBalanced;

  std::ifstream before(table);
  // Has to be read before the next line opens the same file for writing, which empties it. The
  // part that HoursIn finds is put back behind the new text.
  const std::string kept = HoursIn({std::istreambuf_iterator<char>(before), {}});
  std::ofstream(table) << text << kept;
  // Compares fields with one another, which no row can do for itself, so it has to wait until the
  // text is complete. A step back also makes the exit code 1.
  const std::vector<std::string> stepsBack = StepsBack(text);
  for (const std::string& step : stepsBack) fmt::print("  ^ brings less than the field before it: {}\n", step);
  return !isBalanced || !stepsBack.empty();
}
