// Prints each fault in what stands in content/, and what the code may not say; fails when there is one.
#include <fmt/format.h>

#include <algorithm>

#include "checks/Checks.h"
#include "checks/Rows.h"
#include "checks/Texts.h"
#include "data/CheckData.h"
#include "data/GameData.h"
#include "engine/object/Node.h"
#include "engine/program/Program.h"
#include "pack/Joined.h"
#include "pack/Pack.h"

namespace {

std::vector<Source> ReadLayouts() {
  std::vector<Source> layouts;
  for (const char* folder : {"screens", "cells", "kit", "units", "fx", "maps"})
    for (Source& layout : SourcesBelow(std::string("content/") + folder)) layouts.push_back(std::move(layout));
  return layouts;
}

// Keyed by path as FilesBelow gives it, so that later checks can ask for one file or tell src/
// from server/ by its beginning.
Code ReadCode(std::initializer_list<const char*> folders) {
  Code code;
  for (const char* folder : folders)
    for (const std::string& file : FilesBelow(folder, "")) code[file] = ReadText(file);
  return code;
}

// The gallery is for those who make the game, in English alone.
bool IsForPlayers(const std::string& file) { return file.find("/gallery/") == file.npos; }

// Runs in phases, as one TextFaults object holds what was read: the names and texts of all files
// come in before the first check, and the rows of every table before any table's rows are checked.
void CheckTexts(const std::vector<Source>& tables, const std::vector<Source>& layouts,
                const std::vector<Source>& additions, const Code& code, Faults& faults) {
  const Source glossary("content/glossary.xml");
  TextFaults texts(glossary);
  for (const Source& table : tables) texts.ReadNames(table);
  const std::vector<Source> strings = SourcesBelow("content/texts");
  for (const Source& file : strings) texts.ReadTexts(file);
  const int servers = int(GameData::Get().GetIntArray("ChainState").size());
  for (const Source& file : strings) texts.CheckServers(file, servers);
  for (const Source& table : tables) texts.ReadRows(table);
  for (const Source& table : tables) texts.CheckRows(table);
  // Filled from all layouts before the first button is checked, so that CheckButtons gets every
  // title whichever layout it looks at. Of two roots with one name the later title wins; additions
  // bring no titles.
  Titles titles;
  for (const Source& layout : layouts) {
    const pugi::xml_node root = layout.Root();
    if (root.attribute("title")) titles[root.name()] = root.attribute("title").value();
  }
  for (auto* placed : {&layouts, &additions}) {
    for (const Source& layout : *placed) {
      if (!IsForPlayers(layout.path)) continue;
      texts.CheckLayout(layout);
      texts.CheckButtons(layout, titles);
    }
  }
  for (auto& [file, text] : code) {
    if (!IsForPlayers(file)) continue;
    texts.CheckCode(file, text);
    // The code holds the server's files as well; only those below src/ are searched for toasts.
    if (file.starts_with("src/")) texts.CheckToasts(file, text);
  }
  for (const Source& table : tables) texts.CheckSpeeches(table);
  texts.CheckRoomKinds();
  std::ranges::copy(texts.faults, std::back_inserter(faults));
}

// The checks form a coroutine, since CheckData has to be awaited; so they live on a component and
// not in main.
class Checker : public Component {
 public:
  Routine Check() {
    const std::vector<Source> tables = SourcesBelow("content/tables"), layouts = ReadLayouts(),
                              additions = SourcesBelow("content/additions");
    const Code code = ReadCode({"src", "server"});
    // Faults in ofRows name a record, such as "Item 12", but no file. They are kept apart until
    // Rows::Locate puts the place before them.
    Faults faults, ofRows;
    for (const Joined& document : JoinDocuments()) std::ranges::copy(document.faults, std::back_inserter(faults));
    co_await CheckData(&ofRows);
    CheckRecords(ofRows);
    // The lookup throws when this header is not among the code that was read, so moving the header
    // means changing this path.
    CheckIsFound(tables, code.at("src/core/ItemIDs.h"), ofRows);
    CheckFields(ofRows);
    CheckGains(ofRows);
    CheckTraps(ofRows);
    CheckHours(ofRows);
    CheckBadges(ofRows);
    CheckPlaces(ofRows);
    CheckWays(ofRows);
    const Rows rows(tables);
    for (const std::string& fault : ofRows) faults.push_back(rows.Locate(fault));
    for (const Source& table : tables) CheckElements(table, faults);
    CheckRanges(tables, ReadText("content/tables/README.md"), faults);
    CheckTunables(SourcesBelow("content/tables/GameData"), code, layouts, faults);
    CheckTexts(tables, layouts, additions, code, faults);
    CheckClaims(tables, faults);
    CheckTags(tables, ReadText("content/tables/Tags.md"), code, faults);
    CheckLinks(tables, layouts, faults);
    CheckPeers(tables, faults);
    CheckLayouts(layouts, additions, code, faults);
    CheckSounds(SourcesBelow("content/sounds"), tables, layouts, code, faults);
    CheckCode(code, faults);
    // Tools and benchmarks are read for this check alone, so the other checks of code never see
    // them.
    CheckCalls(code, ReadCode({"tools", "benchmarks"}), faults);
    for (const std::string& fault : faults) fmt::print("{}\n", fault);
    fmt::print("{} faults\n", faults.size());
    TheProgram().Quit(faults.empty() ? 0 : 1);
  }
};

}  // namespace

int main() {
  Program program({.name = "veraveda", .title = "Check", .content = "build/content", .userFolder = "build/check"});
  auto* checker = Always()->Add<Checker>();
  // Check is only started here; since it waits for CheckData, the program has to run for it to get
  // to its end and call Quit.
  checker->Run(checker->Check());
  return program.Run();
}
