#pragma once
// Texts that players would miss. Each function adds a line for each fault; `file` is what the lines begin with.
#include <map>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

using Titles = std::map<std::string, std::string, std::less<>>;  // their keys, by screen

struct TextFaults {
  std::vector<std::string> faults;

  // First these. A text needs its Korean unless it has no words, or says AnyLanguage="true".
  void ReadTexts(const std::string& file, pugi::xml_node strings);

  void CheckRows(const std::string& file, pugi::xml_node table);  // for names and descriptions without Korean
  // Keys that stand in L(...) as they are, also on either side of a `?:`; not those that are put together.
  void CheckCode(const std::string& file, std::string_view code);
  // A layout may show words as they are, so only what has no space counts as a key.
  void CheckLayout(const std::string& file, pugi::xml_node root);
  // A button of the lobby and the window that it opens have one name.
  void CheckButtons(const std::string& file, pugi::xml_node root, const Titles& titles);

 private:
  void CheckKey(const std::string& where, std::string_view key);

  std::map<std::string, std::string, std::less<>> words;  // by key, in all languages
};
