// That part of docs/balance.md
#include <fmt/format.h>

#include <fstream>
#include <iterator>

#include "game/autoplay/Workers.h"
#include "game/tour/Hours.h"

constexpr const char* table = "docs/balance.md";
constexpr const char* head = R"(# What an hour brings

To a player of that level, of the kind for whom the place is meant. He leaves hunting to the automatic mode and wins each
fight. Of a place with a ticket or a limit the hour has as much as a day allows, on a Wednesday, when some raids pay
double; all raids for one share their three tickets. Of several difficulties it is the hardest for the level. What
monsters open on the way is counted with the hunt. The games of events are played with the stakes of a day, and with all
that their tokens buy again.

What may be done without end brings no more rubies than a raid, and the next field more than the one before.

`./play hours` plays all of it and writes this part.
)";
constexpr const char* columns = "\n| | coins | rubies | experience | how often |\n|---|--:|--:|--:|---|\n";

// Gives an empty text if the file can't be opened.
static std::string Read() {
  std::ifstream file(table);
  return {std::istreambuf_iterator<char>(file), {}};
}

// An error while playing becomes the text of the row, so one failed pastime doesn't cost the
// others their results.
static std::string RowOf(const Pastime& pastime) try {
  const Hour hour = pastime.spend();
  return fmt::format("| {} | {:.0f} | {:.1f} | {:.0f} | {} |", pastime.name, hour.coins, hour.rubies, hour.experience,
                     hour.often);
} catch (const std::exception& error) {
  return fmt::format("| {} | {} |", pastime.name, error.what());
}

static std::vector<Task> TasksFor(const std::vector<int>& levels) {
  // Needed while the lists are made, and closed on return, before the tasks are run. Each task
  // holds its own copy of level or pastime.
  Session session;
  std::vector<Task> tasks;
  for (int level : levels) {
    tasks.push_back([=] { return fmt::format("## At level {}", level); });
    for (const Pastime& pastime : Pastimes(level)) tasks.push_back([=] { return RowOf(pastime); });
  }
  return tasks;
}

std::string HoursIn(const std::string& balance) {
  // The line break belongs to what is looked for and to what is returned, and the part reaches to
  // the end of the file.
  const size_t place = balance.find("\n# What an hour brings");
  return place == balance.npos ? "" : balance.substr(place);
}

int WriteHours(const std::vector<int>& levels, int atOnce) {
  const std::vector<int> usual{5, 15, 30, 45, 60};
  std::string text = std::string("\n") + head;
  // Rows belong to the heading before them, so the lines must come back in the order of the tasks.
  for (const std::string& line : WorkSideBySide(atOnce, [&] { return TasksFor(levels.empty() ? usual : levels); }))
    text += line.starts_with("#") ? "\n" + line + "\n" + columns : line + "\n";
  // Chosen levels leave the file untouched; only the usual set replaces the table.
  if (!levels.empty()) return 0;
  std::string balance = Read();
  // Cuts off the old part, or nothing if there is none. The file has to be read before the next
  // line, which empties it on opening.
  balance.erase(balance.size() - HoursIn(balance).size());
  std::ofstream(table) << balance << text;
  return 0;
}
