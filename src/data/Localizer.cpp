/*
 * Loads the game's texts into one table by key and looks them up for the player's language. A
 * translation is stored beside the plain text under key_language; TryGetString tries that first,
 * then the plain key. Initialize installs the lookup, reads the document, builds a second
 * Localizer in the background and swaps it in whole. Numbered keys such as key_1 and key_2 form
 * lists.
 */
#include "data/Localizer.h"

#include <fmt/format.h>

#include <pugixml.hpp>
#include <ranges>

#include "core/Parse.h"
#include "core/XmlNodes.h"
#include "data/Document.h"
#include "data/TableElement.h"
#include "data/XmlRecords.h"
#include "engine/base/Log.h"
#include "engine/files/Threads.h"

Localizer& Localizer::Get() {
  // Never deleted, so texts can still be asked for while other statics are destroyed.
  static Localizer& localizer = *new Localizer;
  return localizer;
}

Routine Localizer::Initialize() {
  SetTexts([](std::string_view key, bool plain) { return plain ? Get().TryGetPlain(key) : Get().TryGetString(key); });
  std::string document;
  try {
    co_await ReadDocument("texts/Strings.xml", &document);
  } catch (const std::exception& error) {
    LogError("Texts: {}", error.what());
  }
  if (document.empty()) co_return;
  // The parse fills a Localizer of its own, so the table in use is not changed from another
  // thread. The language is taken before that work starts.
  auto read = InBackground([document = std::move(document), language = GetLanguage()]() mutable {
    return Localizer(std::move(document), language);
  });
  co_await Until{[read] { return read->has_value(); }};
  // An empty result keeps the old texts; otherwise the swap also drops what AddString put in
  // before.
  if (!(*read)->texts.empty()) std::swap(Get(), **read);
  LogInfo("Loaded {} strings", Get().texts.size());
}

Localizer::Localizer(std::string document, const std::string& language) {
  try {
    XmlRecords elements(std::move(document), "Strings");
    while (pugi::xml_node element = elements.Next()) Read(element, language);
  } catch (const std::exception& error) {
    // Texts read before the error stay, and Initialize still uses them.
    LogError("Texts: {}", error.what());
  }
}

void Localizer::Read(const pugi::xml_node& node, const std::string& language) {
  if (std::string_view(node.name()) == "String") {
    pugi::xml_attribute localized = node.attribute(language.c_str());
    std::vector<std::string> keys{node.attribute("Key").value()};  // whole: a sentence may be one
    // If the language is "ko", Key="A" Also="B" ko="x" stores A, A_ko, B and B_ko.
    for (auto part : std::string_view(node.attribute("Also").value()) | std::views::split(','))
      keys.emplace_back(part.begin(), part.end());
    for (const std::string& key : keys) {
      if (key.empty()) continue;
      Add(key, Utility::InnerText(node));
      if (localized) Add(key + "_" + language, localized.value());
    }
  }
  for (pugi::xml_node child : node.children()) Read(child, language);
}

// The first text of a key counts.
void Localizer::Add(const std::string& key, std::string_view text) {
  if (!texts.contains(key)) texts.emplace(key, Utility::Trim(Utility::WithLineBreaks(text)));
}

const std::string* Localizer::TryGetString(std::string_view key) const {
  const std::string* localized = TryGetPlain(fmt::format("{}_{}", key, GetLanguage()));
  return localized ? localized : TryGetPlain(key);
}

const std::string* Localizer::TryGetPlain(std::string_view key) const {
  auto found = texts.find(key);
  return found == texts.end() ? nullptr : &found->second;
}

void Localizer::AddString(const std::string& key, const std::string& text) {
  // Unlike Add, this replaces: emplace alone would keep the old text. An entry under key_language
  // still wins in TryGetString.
  texts.erase(key);
  if (!text.empty()) texts.emplace(key, text);
}

std::vector<std::string> Localizer::GetList(std::string_view key, int first, int last) const {
  std::vector<std::string> list;
  for (int n = first; n <= last; n++) {
    std::string one = fmt::format("{}_{}", key, n);
    // The plain key decides where the list ends: key_1, key_2 and key_4 give two entries. It also
    // means that TryGetString below finds a text.
    if (!TryGetPlain(one)) break;
    list.push_back(*TryGetString(one));
  }
  return list;
}

std::vector<std::string> Localizer::GetRawList(std::string_view key) const {
  std::vector<std::string> list;
  while (const std::string* text = TryGetPlain(fmt::format("{}_{}", key, list.size() + 1))) list.push_back(*text);
  return list;
}

std::vector<Color> Localizer::GetColorList(std::string_view key) const {
  std::vector<Color> colors;
  // A text that is no color still gets an entry, so positions keep matching the numbers.
  for (const std::string& text : GetList(key)) ReadTableText(text, colors.emplace_back());
  return colors;
}

std::string Localizer::GetRaw(std::string_view key, std::string_view otherwise, bool isEnglish) const {
  const std::string* text = isEnglish ? TryGetPlain(key) : TryGetString(key);
  return text ? *text : std::string(otherwise);
}

std::string LRaw(std::string_view key, std::string_view otherwise) { return Localizer::Get().GetRaw(key, otherwise); }

std::string LOrdinal(int number) {
  std::string text = std::to_string(number);
  if (number < 1) return text;
  // 112 has 1 for its tens and gets "th", while 22 gets "nd".
  int tens = number % 100 / 10, ones = number % 10;
  return text + (tens == 1 || ones < 1 || ones > 3 ? "th" : ones == 1 ? "st" : ones == 2 ? "nd" : "rd");
}
