/*
 * Finds texts that lack Korean, keys that stand for no text, and buttons named otherwise than the
 * window they open. ReadTexts fills `words`, which CheckCode, CheckLayout and CheckButtons look
 * up, so all texts have to be read before those run; CheckRows needs none of them. Keys found in
 * code and layouts go through CheckKey, and nothing here clears `faults`, so one object can gather
 * the faults of many files.
 */
#include "TextFaults.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <regex>
#include <set>

namespace {

// The cast is needed because isalnum is undefined for negative values, which the bytes of Korean
// letters are where char is signed.
bool IsOfName(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Outside of placeholders and tags
bool HasWords(const std::string& text) {
  // Marks are cut out first, so "<b>{0}</b>" or "#fff 12" leaves no two Latin letters in a row and
  // counts as having no words.
  static const std::regex marks(R"(\{[^}]*\}|<[^>]*>|#\w+|\\n)"), word("[A-Za-z]{2}");
  return std::regex_search(std::regex_replace(text, marks, ""), word);
}

// "Popup_Clan" and "Close", but not "x3", "MAX" or "12/20"
bool LooksLikeKey(std::string_view text) {
  auto isSmall = [](unsigned char c) { return std::islower(c) || c == '_'; };
  // An empty text has no small letter, so any_of ends the test before text[0] is read. An
  // underscore counts as small, so "MAX_HP" passes.
  return std::ranges::all_of(text, IsOfName) && std::ranges::any_of(text, isSmall) && std::isupper(text[0]);
}

// By the last word of its name: text, txtEmpty.text, TextTimeLeft.formatKey
bool TakesText(std::string_view attribute) {
  static const std::set<std::string_view> names{"text", "title", "question", "yes",       "no",
                                                "hint", "empty", "key",      "formatKey", "replaceText"};
  // Without a dot rfind gives npos, and npos + 1 is 0, so the whole name is looked up.
  return names.contains(attribute.substr(attribute.rfind('.') + 1));
}

// The literals that the first argument may be; `code` begins behind the bracket.
std::vector<std::string_view> FirstArgument(std::string_view code) {
  std::vector<std::string_view> literals;
  // The last character that is no blank; it starts as the bracket that the caller has cut off, so
  // a literal at the very start qualifies.
  char before = '(';
  for (size_t i = 0, depth = 0; i < code.size(); i++) {
    char c = code[i];
    if (c == '"') {
      size_t begin = i + 1;
      // A backslash skips the character after it, so an escaped quote doesn't end the literal.
      for (i = begin; i < code.size() && code[i] != '"'; i++) i += code[i] == '\\';
      size_t next = code.find_first_not_of(" \n", i + 1);
      bool isWhole = next != code.npos && std::string_view(",):").find(code[next]) != code.npos;
      // For `isOpen ? "Open" : "Close")` both literals are taken. In `"Popup_" + name` a plus
      // follows, so the piece is left out, as is whatever stands inside a nested call.
      if (depth == 0 && isWhole && std::string_view("(?:").find(before) != code.npos)
        literals.push_back(code.substr(begin, i - begin));
    }
    if (depth == 0 && (c == ',' || c == ')')) break;
    depth += (c == '(') - (c == ')');
    if (c != ' ' && c != '\n') before = c;
  }
  return literals;
}

}  // namespace

void TextFaults::ReadTexts(const std::string& file, pugi::xml_node strings) {
  for (auto& found : strings.select_nodes(".//String")) {
    pugi::xml_node text = found.node();
    std::string key = text.attribute("Key").value();
    const std::string all = std::string(text.child_value()) + "/" + text.attribute("Korean").value();
    // A text can be found by its second key, too. Both languages are joined, so that CheckButtons
    // sees a difference in either one.
    words[key] = words[text.attribute("Also").value()] = all;
    if (!*text.attribute("Korean").value() && !text.attribute("AnyLanguage").as_bool() && HasWords(text.child_value()))
      faults.push_back(fmt::format("{}: {} has no Korean", file, key));
  }
}

void TextFaults::CheckRows(const std::string& file, pugi::xml_node table) {
  for (pugi::xml_node row : table.children()) {
    if (row.name() == std::string_view("Audio")) continue;  // their names are for code
    // Attributes of a UI element itself are passed over, but those of its children are not. The
    // test below asks only whether the Korean attribute is there, not what it holds.
    for (auto& found : row.select_nodes("descendant-or-self::*[not(self::UI)]/@*[name()='Name' or name()='Desc']")) {
      std::string field = found.attribute().name();
      if (!found.parent().attribute((field + "_Korean").c_str()) && HasWords(found.attribute().value()))
        faults.push_back(
            fmt::format("{}: {} {} has no {}_Korean", file, row.name(), row.first_attribute().value(), field));
    }
  }
}

void TextFaults::CheckCode(const std::string& file, std::string_view code) {
  // The search begins at 1 so that `before` is never empty when its last character is read.
  for (size_t at = 1; (at = code.find("L(", at)) != code.npos; at += 2) {
    std::string_view before = code.substr(0, at);
    bool isComment = before.find("//", before.rfind('\n') + 1) != before.npos;
    // A letter, digit or underscore before the L means the end of a longer name, such as "NULL(".
    if (IsOfName(before.back()) || isComment) continue;
    for (std::string_view key : FirstArgument(code.substr(at + 2)))
      CheckKey(fmt::format("{}:{}", file, 1 + std::ranges::count(before, '\n')), key);
  }
}

void TextFaults::CheckLayout(const std::string& file, pugi::xml_node root) {
  for (auto& found : root.select_nodes("descendant-or-self::*/@*")) {
    pugi::xml_attribute attribute = found.attribute();
    if (file.find("maps/") != file.npos && attribute.name() == std::string_view("key")) continue;  // of a MapObject
    if (TakesText(attribute.name()) && LooksLikeKey(attribute.value())) CheckKey(file, attribute.value());
  }
}

void TextFaults::CheckButtons(const std::string& file, pugi::xml_node root, const Titles& titles) {
  // What is no key stands for itself, so words written straight into a layout can be compared with
  // the words of a key.
  auto wordsOf = [&](const std::string& key) { return words.contains(key) ? words.at(key) : key; };
  for (auto& found : root.select_nodes("//RoundButton[@text]|//MenuButton[@text]")) {
    const std::string opens = found.node().attribute("ScreenButton.opens").value(),
                      text = found.node().attribute("text").value();
    // "Popup_Clan:7" is looked up as "Popup_Clan"; without a colon find gives npos, and substr
    // keeps everything.
    auto title = titles.find(opens.substr(0, opens.find(':')));
    if (title != titles.end() && wordsOf(text) != wordsOf(title->second))
      faults.push_back(fmt::format("{}: {} opens a window with another name, {}", file, text, title->second));
  }
}

void TextFaults::CheckKey(const std::string& where, std::string_view key) {
  if (!key.empty() && !words.contains(key)) faults.push_back(fmt::format("{}: there is no text {}", where, key));
}
