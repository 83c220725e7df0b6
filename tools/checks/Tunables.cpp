#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>
#include <set>

#include "pack/Pack.h"

namespace {

// Asked for, and without a row on purpose: what the code takes instead is right for this world.
const std::set<std::string_view> leftOut{
    "Popup_QuickMove_SoloDisabled",           // everywhere one may go alone
    "Popup_WeaponInfo_LegacyDesc",            // all weapons have the newer descriptions
    "UpgradedPowerFxAvailableAchievementID",  // a gain in power is always celebrated
    "VariadicOptionFormat",                   // options with several values are written as others
};

struct Tunable {
  const Source* source;
  pugi::xml_node element;
};
using Tunables = std::map<std::string, Tunable, std::less<>>;

Tunables ReadTunables(const std::vector<Source>& tables) {
  Tunables tunables;
  for (const Source& table : tables) {
    for (auto& found : table.Root().select_nodes(".//*[@Key][not(self::Item)][not(self::Sprite)]"))
      tunables[found.node().attribute("Key").value()] = {&table, found.node()};
  }
  return tunables;
}

// Every text in the code; one that a key begins with may be put together with the rest of it.
bool IsNamed(std::string_view key, const std::set<std::string, std::less<>>& literals) {
  if (literals.contains(key)) return true;
  for (size_t end = key.rfind('_'); end != key.npos && end > 0; end = key.rfind('_', end - 1))
    if (literals.contains(key.substr(0, end + 1))) return true;
  return false;
}

void CheckIsRead(const Tunables& tunables, const Code& code, const std::vector<Source>& layouts, Faults& faults) {
  static const std::regex literal(R"re("([A-Za-z]\w+)[^"]*")re");
  std::set<std::string, std::less<>> literals;
  for (auto& [file, text] : code) {
    for (std::sregex_iterator one(text.begin(), text.end(), literal), end; one != end; ++one)
      literals.insert((*one)[1]);
  }
  for (const Source& layout : layouts) {
    for (auto& found : layout.Root().select_nodes("//@*")) literals.insert(found.attribute().value());
  }
  for (auto& [key, tunable] : tunables) {
    if (!IsNamed(key, literals))
      faults.push_back(fmt::format("{}: nobody reads {}", tunable.source->At(tunable.element), key));
  }
}

void CheckIsThere(const Tunables& tunables, const Code& code, Faults& faults) {
  static const std::regex call(
      R"re(\bGet(Int|Long|Float|Bool|String|Dict|HashSet)(Sum)?(Array)?\(\s*"(\w+)"\s*[,)])re");
  for (auto& [file, text] : code) {
    for (std::sregex_iterator one(text.begin(), text.end(), call), end; one != end; ++one) {
      const std::string key = (*one)[4], type = (*one)[1] == "HashSet" ? "Set" : (*one)[1].str() + (*one)[3].str();
      const std::string where = fmt::format("{}:{}", file, LineAt(text, size_t(one->position())));
      auto tunable = tunables.find(key);
      if (tunable == tunables.end()) {
        if (!leftOut.contains(key)) faults.push_back(fmt::format("{}: there is no {}", where, key));
      } else if (auto& [source, element] = tunable->second; element.name() != type) {
        faults.push_back(fmt::format("{}: {} is read as {} in {}", source->At(element), key, type, where));
      }
    }
  }
}

// One that opens something has an answer for each server that can be chosen.
void CheckServers(const Tunables& tunables, Faults& faults) {
  auto countOf = [](pugi::xml_node list) { return std::ranges::count(std::string_view(list.child_value()), ','); };
  auto servers = tunables.find("ChainState");
  if (servers == tunables.end()) return;
  for (auto& [key, tunable] : tunables) {
    auto& [source, element] = tunable;
    if (key.ends_with("Available") && element.name() == std::string_view("BoolArray") &&
        countOf(element) != countOf(servers->second.element))
      faults.push_back(fmt::format("{}: {} has not one answer for each server", source->At(element), key));
  }
}

// A misspelt tag is passed over by the game.
void CheckTags(const Source& table, Faults& faults) {
  static const std::set<std::string_view> known{"Int",
                                                "Float",
                                                "Bool",
                                                "String",
                                                "IntArray",
                                                "LongArray",
                                                "FloatArray",
                                                "BoolArray",
                                                "StringArray",
                                                "Dict",
                                                "Set",
                                                "DisplayGoodsByUIName",
                                                "ItemMaxCountDisplayFormat",
                                                "Sprites",
                                                "AimDelayTime"};
  for (pugi::xml_node entry : table.Root().children()) {
    if (!known.contains(entry.name()))
      faults.push_back(fmt::format("{}: there is no kind of tunable called {}", table.At(entry), entry.name()));
  }
}

}  // namespace

void CheckTunables(const std::vector<Source>& tables, const Code& code, const std::vector<Source>& layouts,
                   Faults& faults) {
  for (const Source& table : tables) CheckTags(table, faults);
  const Tunables tunables = ReadTunables(tables);
  CheckIsRead(tunables, code, layouts, faults);
  CheckIsThere(tunables, code, faults);
  CheckServers(tunables, faults);
}
