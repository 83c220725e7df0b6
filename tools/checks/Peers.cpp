/*
 * Gathers for each item the names of all attributes and elements that its row and its extensions
 * give it, then groups the items by Type. An item is at fault when it is the only one of its type
 * without some name, unless a comment right above its row explains that.
 */
#include "checks/Checks.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>
#include <set>
#include <sstream>

namespace {

struct Row {
  const Source* table;
  pugi::xml_node node;
  std::set<std::string> said;  // the names of its attributes and elements
};
using Rows = std::map<std::string, Row>;  // by ID

constexpr std::string_view ownChoice[] = {"Tags", "Desc",          "Desc_Korean", "DropItemPrefab",
                                          "Wiki", "AchievementID", "Extends"};

void Read(pugi::xml_node item, Row& row) {
  for (pugi::xml_attribute attribute : item.attributes()) row.said.insert(attribute.name());
  for (pugi::xml_node child : item.children()) row.said.insert(child.name());
}

Rows ReadItems(const std::vector<Source>& tables) {
  Rows rows;
  for (const Source& table : tables) {
    for (auto& found : table.Root().select_nodes("/Items/Item[@ID]")) {
      Row& row = rows[found.node().attribute("ID").value()];
      row.table = &table;
      row.node = found.node();
      Read(row.node, row);
    }
  }
  // A second pass, since an extension may stand in a table read before the one that holds the
  // item. One Extends can list several IDs; unknown ones are passed over here.
  for (const Source& table : tables) {
    for (auto& found : table.Root().select_nodes("/Items/Item[@Extends]")) {
      std::istringstream ids(found.node().attribute("Extends").value());
      for (std::string id; ids >> id;) {
        if (auto row = rows.find(id); row != rows.end()) Read(found.node(), row->second);
      }
    }
  }
  return rows;
}

bool SaysWhy(const Row& row) {
  const std::string& text = row.table->text;
  // The offset is that of the element's name, so rfind steps back to its bracket. The nearest
  // "Unlike" comment counts only if nothing but spaces and line breaks stands between its end and
  // the item.
  const size_t start = text.rfind('<', size_t(row.node.offset_debug())), comment = text.rfind("<!-- Unlike ", start);
  return comment != text.npos && text.find("-->", comment) + 3 == text.find_last_not_of(" \n", start - 1) + 1;
}

}  // namespace

void CheckPeers(const std::vector<Source>& tables, Faults& faults) {
  constexpr size_t enough = 4;  // to tell what is usual
  const Rows rows = ReadItems(tables);
  std::map<std::string, std::vector<const Row*>> types;
  for (auto& [id, row] : rows) types[row.node.attribute("Type").value()].push_back(&row);
  for (auto& [type, peers] : types) {
    std::map<std::string, size_t> counts;
    for (const Row* row : peers) {
      for (const std::string& word : row->said) counts[word]++;
    }
    for (const Row* row : peers) {
      std::vector<std::string> missing;
      for (auto& [word, count] : counts) {
        // Just one may lack the word: of 5 peers, a word said by 4 is missed in the fifth, while
        // one said by 3 is taken as optional.
        if (count + 1 == peers.size() && !row->said.contains(word) && std::ranges::count(ownChoice, word) == 0)
          missing.push_back(word);
      }
      if (peers.size() >= enough && !missing.empty() && !SaysWhy(*row))
        faults.push_back(
            fmt::format("{}: Item {} lacks what every other {} has, and no \"Unlike\" above it says why: {}",
                        row->table->At(row->node), row->node.attribute("ID").value(), type, fmt::join(missing, ", ")));
    }
  }
}
