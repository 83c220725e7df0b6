// Prints each fault in the tables and texts, each text that code or a layout misses, each purchase that goes round Buy
// of shell/Ask.h, each colour without a name and each comparison with what it has just changed; fails when there is
// one.
#include <fmt/format.h>

#include <algorithm>
#include <regex>

#include "TextFaults.h"
#include "data/CheckData.h"
#include "engine/object/Node.h"
#include "engine/program/Program.h"
#include "pack/Joined.h"
#include "pack/Pack.h"

namespace {

std::vector<std::string> CheckTexts() {
  TextFaults texts;
  pugi::xml_document xml;
  for (const std::string& file : FilesBelow("content/texts", ".xml")) texts.ReadTexts(file, ReadXml(file, xml));
  for (const std::string& file : FilesBelow("content/tables", ".xml")) texts.CheckRows(file, ReadXml(file, xml));
  Titles titles;
  for (const std::string& file : FilesBelow("content/screens", ".xml")) {
    const pugi::xml_node screen = ReadXml(file, xml);
    if (screen.attribute("title")) titles[screen.name()] = screen.attribute("title").value();
  }
  auto isForPlayers = [](const std::string& file) { return file.find("/gallery/") == file.npos; };
  for (const char* folder : {"screens", "cells", "kit", "units", "fx", "maps", "additions"})
    for (const std::string& file : FilesBelow(std::string("content/") + folder, ".xml"))
      if (isForPlayers(file)) {
        texts.CheckLayout(file, ReadXml(file, xml));
        texts.CheckButtons(file, xml, titles);
      }
  for (const char* folder : {"src", "server"})
    for (const std::string& file : FilesBelow(folder, ""))
      if (isForPlayers(file)) texts.CheckCode(file, ReadText(file));
  return texts.faults;
}

// One written by hand tells its refusal twice, or its loss never.
std::vector<std::string> CheckPurchases() {
  static const std::regex request(R"(network::BuyCashItem\b(?!::))");
  std::vector<std::string> faults;
  for (const std::string& file : FilesBelow("src", ".cpp")) {
    if (file.ends_with("shell/Ask.cpp") || file.ends_with("shop/PurchaseManager.cpp")) continue;
    if (std::regex_search(ReadText(file), request)) faults.push_back(file + ": a purchase is made with Buy");
  }
  return faults;
}

// Colours have names, so that each text can be read on night and on paper: engine/base/Color.cpp.
std::vector<std::string> CheckColors() {
  static const std::regex comment("//[^\n]*"), raw(R"([#"][0-9A-Fa-f]{6}([0-9A-Fa-f]{2})?\b|\{1, 0, 0\b)");
  std::vector<std::string> faults;
  for (const std::string& file : FilesBelow("src", "")) {
    if (file.starts_with("src/engine/")) continue;   // which names them
    if (file == "src/world/MapObjects.h") continue;  // which only editors draw
    const std::string code = std::regex_replace(ReadText(file), comment, "");
    if (std::smatch found; std::regex_search(code, found, raw))
      faults.push_back(fmt::format("{}: {} has no name", file, found.str()));
  }
  return faults;
}

// What stands on the right may be read before the exchange or after it.
std::vector<std::string> CheckExchanges() {
  static const std::regex exchange(R"(std::exchange\(([\w.]+), [^;\n]*\) [!=]= \1\b)");
  std::vector<std::string> faults;
  for (const char* folder : {"src", "server"})
    for (const std::string& file : FilesBelow(folder, ".cpp"))
      if (std::regex_search(ReadText(file), exchange)) faults.push_back(file + ": core/Renew.h tells what is new");
  return faults;
}

class Checker : public Component {
 public:
  Routine Check() {
    std::vector<std::string> faults = CheckTexts();
    std::ranges::copy(CheckPurchases(), std::back_inserter(faults));
    std::ranges::copy(CheckColors(), std::back_inserter(faults));
    std::ranges::copy(CheckExchanges(), std::back_inserter(faults));
    for (const Joined& document : JoinDocuments()) std::ranges::copy(document.faults, std::back_inserter(faults));
    co_await CheckData(&faults);
    for (const std::string& fault : faults) fmt::print("{}\n", fault);
    fmt::print("{} faults\n", faults.size());
    TheProgram().Quit(faults.empty() ? 0 : 1);
  }
};

}  // namespace

int main() {
  Program program({.name = "veraveda", .title = "Check", .content = "build/content", .userFolder = "build/check"});
  auto* checker = Always()->Add<Checker>();
  checker->Run(checker->Check());
  return program.Run();
}
