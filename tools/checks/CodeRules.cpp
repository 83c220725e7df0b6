#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <ranges>
#include <regex>
#include <set>

#include "pack/Pack.h"

namespace {

const struct {
  const char* fault;
  std::regex said;
  std::string_view where;                  // the files that it is about begin with this,
  std::vector<std::string_view> but = {};  // these excepted
} rules[] = {
    {"a rule takes its time as an argument",
     std::regex(R"(\b(worldClock|edgeClock|Time\(\)|CheckStartUntilAt|GetTodayDate)\b|DateManager::Get\w+\(\))"),
     "src/rules/"},
    {"no frame runs in the servers' program: ServerDate() tells the time",
     std::regex(R"(\b(worldClock|edgeClock|Time\(\)\.|CheckStartUntilAt|GetTodayDate)|DateManager::Get\w+\(\))"),
     "server/"},
    // A device's clock may be wrong by a year.
    {"what a server has dated is compared with its clock",
     std::regex(R"(_at\(\)[^;\n]*\b(Time\(\)\.utc|GetSystemTime)|\b(Time\(\)\.utc|GetSystemTime\(\))[^;\n]*_at\(\))"),
     "src/"},
    // One written by hand tells its refusal twice, or its loss never.
    {"a purchase is made with Buy",
     std::regex(R"(network::BuyCashItem\b(?!::))"),
     "src/",
     {"src/shell/Ask.cpp", "src/features/shop/PurchaseManager.cpp", "src/features/realm/relics/Popup_Relic.cpp"}},
    {"an item is called NameFor the player: its row speaks the server's language",
     std::regex(R"(WordsFor\([^;\n]*\b\w+(->|\.)name\b(?!\())"), "server/"},
    // Requests have numbers too, whose names are those of the variables that they come from and go to.
    {"what a record's numbers hold has a name in net/records/Parameters.h",
     std::regex(R"(\b(?!request\b)\w+(\([^()]*\))?(->|\.)(set_|clear_|has_)?param[1-4]\()"),
     "",
     {"src/net/records/", "src/units/skills/", "src/features/social/chat/", "server/edge/Rooms.cpp"}},
    // What stands on the right may be read before the exchange or after it.
    {"core/Renew.h tells what is new", std::regex(R"(std::exchange\(([\w.]+), [^;\n]*\) [!=]= \1\b)"), ""},
};

// The numbers of rows whose names nothing else has
std::set<std::string> NumbersOfRows(const Code& code) {
  static const std::regex field(R"(FIELD\((?:[^<>(),]|<[^;]*?>)+, (\w+))");
  std::map<std::string, int> named;
  for (auto& [file, text] : code) {
    if (!file.starts_with("src/data/")) continue;
    for (std::sregex_iterator one(text.begin(), text.end(), field), end; one != end; ++one) named[(*one)[1]]++;
  }
  std::set<std::string> numbers;
  for (auto& [name, count] : named) {
    if (count == 1) numbers.insert(name);
  }
  return numbers;
}

struct Product {
  std::string number, place;
};

// row.cost * count, float(row.cost.Get(level)) * count, count * row->cost
std::vector<Product> ProductsIn(const Code& code, std::initializer_list<std::string_view> folders) {
  static const std::regex product(
      R"((?:->|\.)(\w+)(?:\.Get\([^;()]*\))?\)? \* |\* (?:\w+\()*[\w.>()-]*?(?:->|\.)(\w+)\b(?!\())");
  std::vector<Product> products;
  for (auto& [file, text] : code) {
    if (std::ranges::none_of(folders, [&](auto folder) { return file.starts_with(folder); })) continue;
    const std::string said = WithoutComments(text);
    for (std::sregex_iterator one(said.begin(), said.end(), product), end; one != end; ++one) {
      const size_t line = LineAt(said, size_t(one->position()));
      products.push_back({(*one)[1].matched ? (*one)[1] : (*one)[2], fmt::format("{}:{}", file, line)});
    }
  }
  return products;
}

// Whoever changes a rule would leave a screen behind that promises what was true before.
void CheckCopies(const Code& code, Faults& faults) {
  const std::set<std::string> numbers = NumbersOfRows(code);
  const std::vector<Product> rules = ProductsIn(code, {"src/rules/", "server/"});
  for (auto& [number, place] : ProductsIn(code, {"src/items/", "src/lobby/", "src/modes/", "src/features/"})) {
    auto rule = std::ranges::find(rules, number, &Product::number);
    if (numbers.contains(number) && rule != rules.end())
      faults.push_back(fmt::format("{}: {} works out {}, too; ask that", place, rule->place, number));
  }
}

// Of two classes with one name the linker keeps the functions of one.
void CheckNames(const Code& code, Faults& faults) {
  static const std::regex type(R"(^(?:constexpr )?(?:struct|class) (\w+)(?!\w|::|<)[^;]*\{)");
  std::map<std::string, std::string> places;
  for (auto& [file, text] : code) {
    bool isOfFile = false;  // what stands here
    for (auto part : text | std::views::split('\n')) {
      const std::string line(part.begin(), part.end());
      if (line == "namespace {" || line == "}  // namespace") isOfFile = line != "}  // namespace";
      std::smatch found;
      if (isOfFile || !std::regex_search(line, found, type)) continue;
      const std::string& other = places.emplace(found[1], file).first->second;
      if (other != file) faults.push_back(fmt::format("{}: {} has a class {}, too", file, other, found[1].str()));
    }
  }
}

}  // namespace

std::string WithoutComments(std::string code) {
  for (size_t at = 0; (at = code.find("//", at)) != code.npos;) {
    for (; at < code.size() && code[at] != '\n'; at++) code[at] = ' ';
  }
  return code;
}

void CheckCode(const Code& code, Faults& faults) {
  CheckCopies(code, faults);
  CheckNames(code, faults);
  for (auto& [file, text] : code) {
    const std::string said = WithoutComments(text);
    for (auto& rule : rules) {
      auto isExcepted = [&](std::string_view one) { return file.starts_with(one); };
      std::smatch found;
      if (!file.starts_with(rule.where) || std::ranges::any_of(rule.but, isExcepted) ||
          !std::regex_search(said, found, rule.said))
        continue;
      const size_t line = LineAt(said, size_t(found.position()));
      faults.push_back(fmt::format("{}:{}: {} ({})", file, line, rule.fault, found.str()));
    }
  }
}
