/*
 * Looks up what English words are called in the game's language, from the XML files of the
 * content. The first TranslationsOf in a language other than English has ReadWords gather the
 * pairs into one dictionary; each new phrase is then compared with its entries, and the answer
 * kept. An exact entry wins; failing that, filled-in texts and texts that contain the words are
 * given together. Words that match nothing get an empty list.
 */
#include "game/autoplay/Words.h"

#include <map>
#include <optional>
#include <pugixml.hpp>

#include "core/Localization.h"
#include "engine/files/Content.h"

namespace {

using Dictionary = std::multimap<std::string, std::string>;

// Texts have `Korean="..."` beside their English words, tables `Name_Korean` beside `Name`.
struct Reader : pugi::xml_tree_walker {
  const std::string language = GetLanguage(), ending = "_" + language;
  Dictionary words;

  bool for_each(pugi::xml_node& entry) override {
    if (auto translated = entry.attribute(language.c_str())) words.emplace(entry.text().get(), translated.value());
    for (pugi::xml_attribute attribute : entry.attributes()) {
      if (auto translated = entry.attribute((attribute.name() + ending).c_str()))
        words.emplace(attribute.value(), translated.value());
    }
    return true;
  }
};

Dictionary ReadWords() {
  Reader reader;
  for (const char* folder : {"texts", "tables"}) {
    for (const std::string& file : ListContent(folder)) {
      pugi::xml_document document;
      // Content that cannot be read becomes an empty string, which pugixml does not accept as a
      // document, so it is passed over.
      if (file.ends_with(".xml") && document.load_string(ReadContent(file).value_or("").c_str()))
        document.traverse(reader);
    }
  }
  return std::move(reader.words);
}

// "{0:#,##0} coins" is {"", "0", " coins"}: by turns words and the number of an argument.
std::vector<std::string> PartsOf(const std::string& text) {
  // The count is always odd: words stand at even places, arguments at odd ones, and either may be
  // empty.
  std::vector<std::string> parts{""};
  for (size_t at = 0; at < text.size(); at++) {
    // A brace that is never closed counts as an ordinary character.
    const size_t end = text[at] == '{' ? text.find('}', at) : text.npos;
    if (end == text.npos) {
      parts.back() += text[at];
      continue;
    }
    parts.push_back(text.substr(at + 1, std::min(text.find(':', at), end) - at - 1));
    parts.push_back("");
    at = end;
  }
  return parts;
}

// `translated` with what stands in `words` at the places of the arguments of `english`; none if that is another text.
std::optional<std::string> FillIn(const std::string& english, const std::string& translated, std::string_view words) {
  const std::vector<std::string> parts = PartsOf(english);
  std::map<std::string, std::string_view> arguments;
  if (parts.size() == 1 || !words.starts_with(parts[0])) return std::nullopt;
  words.remove_prefix(parts[0].size());
  for (size_t i = 1; i < parts.size(); i += 2) {
    const std::string& next = parts[i + 1];
    // An argument reaches to the first place of the words after it, or to the end when none
    // follow: in "1,200 coins", " coins" is found at 5, so {0} is "1,200".
    const size_t end = next.empty() ? words.size() : words.find(next);
    if (end == words.npos || end == 0) return std::nullopt;
    arguments[parts[i]] = words.substr(0, end);
    words.remove_prefix(end + next.size());
  }
  std::string filled;
  // Arguments are taken by their number, so the translation may have them in another order.
  for (size_t i = 0; const std::string& part : PartsOf(translated)) filled += i++ % 2 ? arguments[part] : part;
  // Words left over mean that this is another text.
  return words.empty() ? std::optional(filled) : std::nullopt;
}

std::vector<std::string> Translate(const std::string& words) {
  static const Dictionary dictionary = ReadWords();
  std::vector<std::string> whole, similar;
  for (auto& [english, translated] : dictionary) {
    if (english == words)
      whole.push_back(translated);
    else if (auto text = FillIn(english, translated, words))
      similar.push_back(*text);
    else if (english.find(words) != english.npos && english.find('{') == english.npos)
      similar.push_back(translated);
  }
  return whole.empty() ? similar : whole;
}

}  // namespace

const std::vector<std::string>& TranslationsOf(const std::string& english) {
  static const std::vector<std::string> none;
  static std::map<std::string, std::vector<std::string>> known;
  if (GetLanguage() == "English") return none;
  auto [place, isNew] = known.try_emplace(english);
  if (isNew) place->second = Translate(english);
  return place->second;
}
