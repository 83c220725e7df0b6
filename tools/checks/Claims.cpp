/*
 * Checks what rows of achievements and items say against the rows they refer to. Tables first
 * indexes items, units and maps by id, and notes which giver hands out which items. CheckClaims
 * then runs each row through the rules listed for its element name; a rule returns the words of
 * its fault, or an empty string when the row passes.
 */
#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <map>
#include <regex>
#include <set>
#include <sstream>

namespace {

using Row = pugi::xml_node;
using Rows = std::map<std::string, Row, std::less<>>;  // by id

// A row may add to several others.
std::vector<std::string> IDsOf(Row row) {
  // "2001 2002" gives two ids, as the stream splits at white space. A row without ID is taken by
  // what it extends.
  std::istringstream ids(row.attribute(row.attribute("ID") ? "ID" : "Extends").value());
  return {std::istream_iterator<std::string>(ids), {}};
}

std::string Lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  return text;
}

// "Hearth Stars" or "Hearth Star"
std::string Single(std::string name) { return name.substr(0, name.size() - name.ends_with('s')); }

bool Names(Row row, Row thing, const char* language) {
  const std::string name = row.attribute(language).value(), other = thing.attribute(language).value();
  // A language that either row leaves out passes, because an empty text is found in any other.
  // Without its final s, the name of the thing matches both one and several.
  return name.empty() || name.find(Single(other)) != name.npos;
}

// The rows are only handles into the documents of `tables`, so those have to outlive this.
struct Tables {
  Rows items, units, maps;
  std::map<std::string, std::set<std::string>> givenBy;  // ids of items, by the name of a monster or a room

  explicit Tables(const std::vector<Source>& tables) {
    const std::pair<std::string_view, Rows*> kinds[] = {{"Item", &items}, {"Unit", &units}, {"Map", &maps}};
    for (const Source& table : tables)
      for (Row row : table.Root().children())
        for (auto [kind, rows] : kinds)
          if (row.name() == kind && row.attribute("ID")) rows->emplace(row.attribute("ID").value(), row);
    // A second pass, because a row that extends a unit or map may stand in an earlier table than
    // the one it extends.
    for (const Source& table : tables) {
      for (Row row : table.Root().children("Unit")) NoteGifts(row, units, ".//DropAddItem");
      for (Row row : table.Root().children("Map")) NoteGifts(row, maps, ".//AddItem");
    }
  }

 private:
  void NoteGifts(Row row, const Rows& rows, const char* gifts) {
    for (const std::string& id : IDsOf(row)) {
      auto giver = rows.find(id);
      if (giver == rows.end()) continue;
      for (auto& gift : row.select_nodes(gifts))
        givenBy[giver->second.attribute("Name").value()].insert(gift.node().attribute("ID").value());
    }
  }
};

// --- Rules: what is wrong with the row, or ""

// A goal that is reached with one thing is called after it.
std::string NamesAnotherThing(Row row, const Tables& tables) {
  const std::string_view tags = row.attribute("Tags").value();
  auto thing = tables.items.find(row.attribute("Param1").value());
  // A goal that doesn't say how many it wants counts as wanting one.
  if (tags.find("ACH_GOT_ITEM") == tags.npos || row.attribute("CompleteParam1").as_int(1) != 1) return "";
  if (thing == tables.items.end()) return "";
  for (const char* language : {"Name", "Name_Korean"})
    if (!Names(row, thing->second, language))
      return fmt::format("wants {}, and says {}", thing->second.attribute(language).value(),
                         row.attribute(language).value());
  return "";
}

std::string FillsInOne(Row row, const Tables&) {
  const std::string words = std::string(row.attribute("Name").value()) + row.attribute("Desc").value();
  // Here a missing number is read as 0, so only a goal that states 1 can be at fault.
  return row.attribute("CompleteParam1").as_int() == 1 && words.find("{1") != words.npos ? "says 1 of several" : "";
}

// "Defeat 100 monsters." for a goal of 1,500
std::string CountsOtherwise(Row row, const Tables&) {
  const std::string target = row.attribute("CompleteParam1").value();
  static const std::regex number("[0-9][0-9,]*");
  for (const char* language : {"Desc", "Desc_Korean"}) {
    const std::string words = row.attribute(language).value();
    std::vector<std::string> said;
    for (std::sregex_iterator found(words.begin(), words.end(), number), end; found != end; ++found) {
      said.push_back(found->str());
      // Commas go so that "1,500" equals a target of 1500; this also drops one that merely follows
      // a number, as in "100, ".
      std::erase(said.back(), ',');
    }
    const bool isFilledIn = words.find('{') != words.npos;
    // One matching number is enough, since a text may mention others: "Win 3 raids in 7 days"
    // passes for a target of 3. Texts with a placeholder are left out, as their number isn't
    // written there.
    if (!target.empty() && !isFilledIn && !said.empty() && std::ranges::count(said, target) == 0)
      return fmt::format("wants {}, and says {}", target, said[0]);
  }
  return "";
}

// A mission shows its own gifts, and brings one of the groups in its box.
std::string BringsAnotherAmount(Row row, const Tables& tables) {
  auto box = tables.items.find(row.attribute("RewardItemID").value());
  if (box == tables.items.end()) return "";
  for (Row gift : row.children("AddItem"))
    for (Row group : box->second.children("AddItemGroup")) {
      const Row brought = group.find_child_by_attribute("AddItem", "ID", gift.attribute("ID").value());
      const int shown = gift.attribute("Count").as_int(1), count = brought ? brought.attribute("Count").as_int(1) : 0;
      if (shown != count)
        return fmt::format("shows {} of {}, and brings {}", shown, gift.attribute("ID").value(), count);
    }
  return "";
}

// "10 hearth embers" for Hearth Embers
std::string WritesItsGiftOtherwise(Row row, const Tables& tables) {
  const Row gift = row.child("AddItem");
  auto thing = tables.items.find(gift.attribute("ID").value());
  // With several gifts the name needn't be that of the first, so only rows with a single one are
  // judged.
  if (thing == tables.items.end() || gift.next_sibling("AddItem")) return "";
  const std::string name = row.attribute("Name").value(), other = Single(thing->second.attribute("Name").value());
  // Only a difference in capitals is a fault: "hearth ember" is found once both are in small
  // letters, but not as written. A name that doesn't mention the gift at all passes.
  const bool isSame = !other.empty() && Lower(name).find(Lower(other)) != name.npos;
  return isSame && name.find(other) == name.npos ? "writes " + other + " otherwise" : "";
}

// "Blots drop it." Tickets tell where they lead.
std::string NamesWhoDoesNotGiveIt(Row row, const Tables& tables) {
  static const std::pair<std::regex, std::string> kinds[] = {{std::regex("\\b[Bb]lots\\b"), "Blot"},
                                                             {std::regex("\\b[Ll]etters\\b"), "Letter"}};
  const std::string words = row.attribute("Desc").value(), id = row.attribute("ID").value();
  static const std::set<std::string_view> goods{"MATERIAL", "UTILITY", "POTION", "GACHA", "SYSTEM"};
  if (!goods.contains(row.attribute("Type").value())) return "";
  for (auto& [named, kind] : kinds) {
    // A word for a whole kind holds if at least one giver whose name ends with that kind has the
    // item among its gifts.
    auto gives = [&](auto& giver) { return giver.first.ends_with(kind) && giver.second.contains(id); };
    if (std::regex_search(words, named) && std::ranges::none_of(tables.givenBy, gives)) return "is given by no " + kind;
  }
  for (auto& [giver, gifts] : tables.givenBy) {
    const std::string name = giver.starts_with("The ") ? giver.substr(4) : giver;
    // "he " fits both "The" and "the". A giver's own "The " is cut off before, so that it isn't
    // looked for twice.
    if (words.find("he " + name) != words.npos && !gifts.contains(id)) return "is not given by " + giver;
  }
  return "";
}

// Hunting fields open by what was won before them; their level is only advice.
std::string OpensFieldsByLevel(Row row, const Tables& tables) {
  auto map = tables.maps.find(row.attribute("CurrentMapID").value());
  const bool isField = map != tables.maps.end() && map->second.attribute("Type").value() == std::string_view("DUNGEON");
  const std::string words = row.attribute("Desc").value();
  return isField && words.find("at level") != words.npos ? "says that a field opens at a level" : "";
}

// Each line ties a rule to the element name of the rows it judges. A row goes through all rules of
// its kind, so it can bring several faults, but at most one from each.
constexpr struct {
  const char* table;
  std::string (*faultOf)(Row, const Tables&);
} rules[] = {{"Achievement", NamesAnotherThing},   {"Achievement", FillsInOne},
             {"Achievement", CountsOtherwise},     {"Achievement", OpensFieldsByLevel},
             {"Achievement", BringsAnotherAmount}, {"Item", WritesItsGiftOtherwise},
             {"Item", NamesWhoDoesNotGiveIt}};

}  // namespace

void CheckClaims(const std::vector<Source>& tables, Faults& faults) {
  // Built from all tables before the first rule runs, as a row may refer to one in a later table.
  const Tables known(tables);
  for (const Source& table : tables)
    for (Row row : table.Root().children())
      for (auto [kind, faultOf] : rules)
        if (const std::string fault = row.name() == std::string_view(kind) ? faultOf(row, known) : ""; !fault.empty())
          faults.push_back(fmt::format("{}: {} {} {}", table.At(row), kind, row.attribute("ID").value(), fault));
}
