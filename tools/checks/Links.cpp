/*
 * Gathers the numbers that the tables define as ID, Group or RankingID, then searches the raw text
 * of tables and layouts for popup links to any other number.
 */
#include "checks/Checks.h"

#include <fmt/format.h>

#include <regex>
#include <set>

void CheckLinks(const std::vector<Source>& tables, const std::vector<Source>& layouts, Faults& faults) {
  static const std::regex link(R"(\bPopup_\w+:(\d{3,})\b)");  // lower numbers are pages and the like
  std::set<std::string> known;
  for (const Source& table : tables) {
    for (auto& found : table.Root().select_nodes("//@ID|//@Group|//@RankingID"))
      known.insert(found.attribute().value());
  }
  // Tables are searched as well as layouts, but only tables make a number known.
  for (auto* sources : {&tables, &layouts}) {
    for (const Source& source : *sources) {
      for (std::sregex_iterator one(source.text.begin(), source.text.end(), link), end; one != end; ++one) {
        if (!known.contains((*one)[1]))
          faults.push_back(fmt::format("{}: {} names no row", source.At(size_t(one->position())), one->str()));
      }
    }
  }
}
