/*
 * Compares the tables of Tags.md with the code that asks for tags and with the rows that carry
 * them. ReadLines turns the text into lines with a heading and quoted names; from these ReadTags
 * learns in which tables a tag counts, and CheckParameters learns which parameters are read for
 * which kind of item. CheckTags joins them: code and Tags.md must name the same tags, and a row
 * may carry a tag only in a table where it counts.
 */
#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <regex>
#include <set>
#include <sstream>

#include "data/ResourceItem.h"

namespace {

constexpr const char* file = "content/tables/Tags.md";
// These two headings are special; any other one is compared with the name of a table's folder.
constexpr const char *everywhere = "All tables", *parameters = "Parameters of items";

using Names = std::set<std::string, std::less<>>;

struct Line {
  std::string heading;   // above it
  Names names, further;  // in its first cell; in the others
};

// Keeps an "of " in front of the quotes as part of the name, so that it equals what KindsOf
// builds. A quoted word that begins with a small letter is no name.
Names QuotedIn(const std::string& cell) {
  static const std::regex name("(of )?`([A-Z0-9-][A-Za-z0-9_]*)`");
  Names names;
  for (std::sregex_iterator one(cell.begin(), cell.end(), name), end; one != end; ++one)
    names.insert((*one)[1].str() + (*one)[2].str());
  return names;
}

std::vector<Line> ReadLines(const std::string& text) {
  std::vector<Line> all;
  std::string heading;
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);) {
    if (line.starts_with("## ")) heading = line.substr(3);
    // The search begins behind the first bar: in "| `A` | `Param1` |" it finds the bar at 6, which
    // parts the first cell from the others. A line without a second bar is skipped.
    const size_t end = line.find('|', 2);
    if (line.starts_with("| ") && end != line.npos)
      all.push_back({heading, QuotedIn(line.substr(0, end)), QuotedIn(line.substr(end))});
  }
  return all;
}

// The tables in which each counts
std::map<std::string, Names> ReadTags(const std::vector<Line>& lines) {
  std::map<std::string, Names> tags;
  for (const Line& line : lines) {
    for (const std::string& tag : line.names) {
      // Each tag gets its entry together with a heading, so no set in the result is empty;
      // CheckTags relies on that when it takes the first.
      if (line.heading != parameters) tags[tag].insert(line.heading);
    }
  }
  return tags;
}

// Commas and blanks both separate, so "A, B" gives two words and no empty one.
Names Words(std::string text) {
  std::ranges::replace(text, ',', ' ');
  std::istringstream words(text);
  return {std::istream_iterator<std::string>(words), {}};
}

// "of GAME_BOARD" is what belongs to one.
Names KindsOf(pugi::xml_node item) {
  Names kinds = Words(item.attribute("Tags").value());
  for (const char* name : {"ID", "Type"}) kinds.insert(item.attribute(name).value());
  if (const ResourceItem* parent = ResourceItem::Get(item.attribute("ParentID").as_int()))
    kinds.insert("of " + std::string(NameOf(parent->type)));
  return kinds;
}

// A parameter is read if some line under the heading for parameters names it behind the first
// cell, and its first cell names the item's ID, its type, one of its tags or "of" its parent's
// type.
void CheckParameters(const Source& items, const std::vector<Line>& lines, Faults& faults) {
  for (pugi::xml_node item : items.Root().children("Item")) {
    const Names kinds = KindsOf(item);
    for (const char* parameter : {"Param1", "Param2", "Param3", "Param4"}) {
      auto isRead = [&](const Line& line) {
        return line.heading == parameters && line.further.contains(parameter) &&
               std::ranges::any_of(line.names, [&](auto& name) { return kinds.contains(name); });
      };
      // A parameter may be an attribute or an element of its own.
      const bool isThere = item.attribute(parameter) || item.child(parameter);
      if (isThere && std::ranges::none_of(lines, isRead))
        faults.push_back(fmt::format("{}: nobody reads the {} of such a row", items.At(item, parameter), parameter));
    }
  }
}

Names AskedFor(const Code& code) {
  static const std::regex asked(R"(\bTag::([A-Z0-9_]+)\b)");
  Names tags;
  for (auto& [path, text] : code) {
    for (std::sregex_iterator one(text.begin(), text.end(), asked), end; one != end; ++one) tags.insert((*one)[1]);
  }
  for (const char* other : {"UNKNOWN", "AND"}) tags.erase(other);  // none, and one of a dialog's statements
  return tags;
}

}  // namespace

void CheckTags(const std::vector<Source>& tables, const std::string& tagsFile, const Code& code, Faults& faults) {
  const std::vector<Line> lines = ReadLines(tagsFile);
  const std::map<std::string, Names> tags = ReadTags(lines);
  const Names asked = AskedFor(code);
  for (const std::string& tag : asked) {
    if (!tags.contains(tag)) faults.push_back(fmt::format("{}:1: does not tell what {} means", file, tag));
  }
  for (auto& [tag, in] : tags) {
    if (!asked.contains(tag)) faults.push_back(fmt::format("{}:1: no code asks for {}", file, tag));
  }
  for (const Source& table : tables) {
    // The folder is the table: content/tables/Items/shop.xml belongs to "Items".
    const std::string name = std::filesystem::path(table.path).parent_path().filename();
    if (name == "Items") CheckParameters(table, lines, faults);
    for (auto& found : table.Root().select_nodes("//@Tags")) {
      for (const std::string& tag : Words(found.attribute().value())) {
        auto known = tags.find(tag);
        // An unknown tag has no entry to look into, so this case must come before the one that
        // reads `known->second`.
        if (known == tags.end())
          faults.push_back(fmt::format("{}: nobody asks for the tag {}", table.At(found.parent(), tag), tag));
        else if (!known->second.contains(name) && !known->second.contains(everywhere))
          faults.push_back(fmt::format("{}: {} counts in {}, not in {}", table.At(found.parent(), tag), tag,
                                       *known->second.begin(), name));
      }
    }
  }
}
