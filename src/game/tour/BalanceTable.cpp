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
#include "game/autoplay/Session.h"
#include "game/tour/Balance.h"
#include "game/tour/Hours.h"
#include "game/tour/Hunts.h"

namespace {

constexpr const char* table = "docs/balance.md";
constexpr const char* head =
    R"(# Balance

What becomes of a plain player of the level that a place is meant for: one who has trained with what the way there pays,
and wears nothing worth mentioning. Gear, pets and friends make all of it easier. Who watches leaves everything to the
automatic mode, in the better of its two ways; who plays steps out of marked ground and presses skills on the way. The
health is what is left at the end, and the time that of the boss, if there is one.

On a hunting field the health is the least of a minute, on average. Beside it stands the share of seconds in which at
least three monsters are in the free middle of the screen, and how far one walks in a minute, in widths of the screen;
also for one who has trained far more and is left alone.

The last part is the way from the first field to the end: what a minute of watching brings on each. It only rises.

`./play balance` fights all of these and writes this table; a test fights some of them.
)";
constexpr const char* fieldColumns = R"(
| map | | level | watching | health | 3 in view | walks | playing | health | 3 in view | walks | strong | health | 3 in view | walks |
|---|---|--:|---|--:|--:|--:|---|--:|--:|--:|---|--:|--:|--:|
)";
constexpr const char* columns = R"(
| map | | level | watching | health | boss | playing | health | boss |
|---|---|--:|---|--:|--:|---|--:|--:|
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

std::string LineOf(const Bout& bout, size_t place) try {
  const Fought watching = Watch(bout), playing = PlayWell(bout);
  std::string cells = Cells(watching) + ' ' + Cells(playing);
  if (IsField(bout)) {
    Bout strong = bout;
    strong.isForStrong = true;
    cells = fmt::format("{} {} {}", FieldCells(watching), FieldCells(playing), FieldCells(Watch(strong)));
  }
  return fmt::format("{0}{1}{2}{1}{3}{1}| {4} | {5} | {6} | {7}\n", place, between, HeadingOf(bout),
                     Imbalance(bout, watching, playing), KeyOf(bout), NameOf(bout), LevelOf(bout), cells);
} catch (const std::exception& error) {
  return fmt::format("{0}{1}{2}{1}{3}{1}| {4} | {5} |\n", place, between, HeadingOf(bout), error.what(), KeyOf(bout),
                     NameOf(bout));
}

std::string HuntLineOf(const Bout& field, size_t place) {
  const Earnings earned = EarnOn(field);
  return fmt::format("{0}{1}{2}{1}{1}| {3} | {4} | {5} | {6}\n", place, between, huntsHeading, KeyOf(field),
                     NameOf(field), LevelOf(field), CellsOf(field, earned));
}

[[noreturn]] void FightSome(int worker, int workers, const std::vector<std::string>& only, int to) {
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  std::vector<Bout> bouts = [] { return Session(), Bouts(); }();
  if (!only.empty()) std::erase_if(bouts, [&](const Bout& bout) { return !std::ranges::count(only, KeyOf(bout)); });
  for (size_t place = size_t(worker); place < bouts.size(); place += size_t(workers)) {
    std::string line = LineOf(bouts[place], place);
    if (IsField(bouts[place])) line += HuntLineOf(bouts[place], bouts.size() + place);
    if (write(to, line.data(), line.size()) < 0) break;
  }
  std::exit(0);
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
      const bool isFirst = text == head;
      text += "\n## " + heading + "\n" + (isFirst ? fieldColumns : heading == huntsHeading ? huntsColumns : columns);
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
