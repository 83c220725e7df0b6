#pragma once
// Texts that players would miss, or that would look broken. Each function adds a line for each fault.
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "checks/Source.h"

using Titles = std::map<std::string, std::string, std::less<>>;  // their keys, by screen

struct TextFaults {
  explicit TextFaults(const Source& glossary) : glossary(glossary.Root()) {}

  Faults faults;

  void ReadNames(const Source& table);  // first of all

  // Then these. A text needs its Korean unless it has no words, or says AnyLanguage="true".
  void ReadTexts(const Source& strings);
  // What is said of the first server is said of each that players can choose.
  void CheckServers(const Source& strings, int servers);

  // What one row says in Korean too, all rows do.
  void ReadRows(const Source& table);
  void CheckRows(const Source& table);
  // Keys that stand in L(...) as they are, also on either side of a `?:`; not those that are put together.
  void CheckCode(const std::string& file, std::string_view code);
  // What a toast says can be read in its second, in each language. What a window says instead has Stays="true".
  void CheckToasts(const std::string& file, std::string_view code);
  void CheckRoomKinds();
  void CheckSpeeches(const Source& tunables);  // "Speech_1001" has keys of texts
  // A layout may show words as they are, so only what has no space counts as a key.
  void CheckLayout(const Source& layout);
  // A button of the lobby and the window that it opens have one name.
  void CheckButtons(const Source& layout, const Titles& titles);

 private:
  // Words that the glossary has otherwise
  void CheckWords(const std::string& where, std::string_view text, std::string_view korean);
  // What the English calls by its name, the Korean does too.
  void CheckNamed(const std::string& where, std::string_view text, std::string_view korean);
  // One name for two things that players keep, and that look different
  void CheckName(const Source& table, pugi::xml_node row);
  void CheckKey(const std::string& where, std::string_view key);
  // In all languages the same is filled in, and each colour and picture that it names is there.
  void CheckForms(const std::string& where, std::string_view text, std::string_view korean);

  const pugi::xml_node glossary;
  std::map<std::string, std::string, std::less<>> words;  // by key, in all languages
  std::map<std::string, std::string, std::less<>> slow;   // those that take more than a second, and where they stand
  std::set<std::string> localized;                        // fields of rows: "Name", "Title"
  std::map<std::string, pugi::xml_node> things;           // by name, in each language

  struct IsLonger {
    bool operator()(const std::string& a, const std::string& b) const {
      return a.size() == b.size() ? a < b : a.size() > b.size();
    }
  };
  std::map<std::string, std::set<std::string>, IsLonger> names;  // of things, monsters and places, with their Korean
};
