/*
 * Finds how words given in English may read in the language of the game, from XML texts and tables
 * on disk. AsShown keeps its answers; for new words Translate tries exact texts, then texts with
 * placeholders, then texts that contain the words, and adds the words themselves at the end.
 * Formatted calls back into AsShown for what stands in a placeholder, so an argument is translated
 * in the same way.
 */
#include "game/autoplay/Wording.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <regex>

#include "core/Localization.h"
#include "core/Parse.h"

namespace {

struct Text {
  std::string english, shown;  // with placeholders, and without tags
};

std::string Plain(std::string_view text) {
  static const std::regex tag("<[^>]*>");
  return std::regex_replace(std::string(Utility::Trim(Utility::WithLineBreaks(text))), tag, "");
}

// A text is an element's words, with its translation in an attribute, or an attribute such as Name beside Name_Korean.
void Collect(const pugi::xml_node& node, std::vector<Text>& texts) {
  const std::string language = GetLanguage(), ending = "_" + language;
  if (auto shown = node.attribute(language.c_str())) texts.push_back({Plain(node.child_value()), Plain(shown.value())});
  for (pugi::xml_attribute shown : node.attributes()) {
    const std::string name = shown.name();
    if (!name.ends_with(ending)) continue;
    // A missing attribute reads as empty, and an empty English text matches nothing, since AsShown
    // lets no empty words through.
    auto english = node.attribute(name.substr(0, name.size() - ending.size()).c_str());
    texts.push_back({Plain(english.value()), Plain(shown.value())});
  }
  for (const pugi::xml_node& child : node.children()) Collect(child, texts);
}

std::vector<Text> ReadTexts() {
  std::vector<Text> texts;
  for (const char* folder : {"build/content/texts", "build/content/tables"}) {  // also before they are downloaded
    for (auto& file : std::filesystem::directory_iterator(folder)) {
      pugi::xml_document document;
      if (document.load_file(file.path().c_str())) Collect(document, texts);
    }
  }
  return texts;
}

const std::regex placeholder(R"(\{(\d+)[^}]*\})");

// "Floor 5" as "Floor {0}" is translated; nothing when the words are not made from that text.
std::vector<std::string> Formatted(const Text& text, const std::string& words) {
  static const std::regex special(R"([.^$|()\[\]{}*+?\\])");
  std::vector<size_t> numbers;
  std::string pattern;
  auto end = text.english.cbegin();
  for (std::sregex_iterator one(text.english.begin(), text.english.end(), placeholder), none; one != none; ++one) {
    // The words between placeholders are escaped, so a dot or bracket in them stands for itself:
    // "Floor {0}" becomes "Floor (.+)".
    pattern += std::regex_replace(std::string(end, (*one)[0].first), special, R"(\$&)") + "(.+)";
    end = (*one)[0].second;
    numbers.push_back(std::stoul((*one)[1]));
  }
  const std::string rest(end, text.english.cend());
  std::smatch found;
  // Each (.+) takes 4 characters, so a text like "{0}", which would match anything, is refused
  // here. What a placeholder captures is therefore shorter than the words, and the calls back into
  // AsShown come to an end.
  if (numbers.empty() || pattern.size() + rest.size() <= 4 * numbers.size()) return {};  // no words of its own
  if (!std::regex_match(words, found, std::regex(pattern + std::regex_replace(rest, special, R"(\$&)")))) return {};
  std::vector<std::string> shown{text.shown};
  for (size_t i = 0; i < numbers.size(); i++) {
    const std::regex place(R"(\{)" + std::to_string(numbers[i]) + R"([^}]*\})");
    std::vector<std::string> filled;
    // Every reading of an argument goes into every text so far: two arguments with two readings
    // each give four texts.
    for (const std::string& one : shown) {
      for (const std::string& part : AsShown(found[i + 1])) filled.push_back(std::regex_replace(one, place, part));
    }
    shown = std::move(filled);
  }
  return shown;
}

// "Floor {0} cleared" gives " cleared"; of two equally long pieces the first is kept.
std::string LongestPiece(const std::string& text) {
  std::string longest;
  for (std::sregex_token_iterator piece(text.begin(), text.end(), placeholder, -1), none; piece != none; ++piece) {
    if (piece->length() > std::ssize(longest)) longest = *piece;
  }
  return longest;
}

// From texts that are just these words, else from one that they fill in, else from those of which they are a part.
std::vector<std::string> Translate(const std::string& words) {
  static const std::vector<Text> texts = ReadTexts();
  std::vector<std::string> found;
  auto add = [&](const std::string& one) {
    if (!one.empty() && std::ranges::find(found, one) == found.end()) found.push_back(one);
  };
  for (const Text& text : texts) {
    if (text.english == words) add(text.shown);
  }
  for (const Text& text : texts) {
    // Stops at the first text that gives something, as found is then no longer empty.
    if (found.empty()) std::ranges::for_each(Formatted(text, words), add);
  }
  // Settled before the loop, so that all texts with these words in them add their piece, and not
  // just the first.
  const bool isPart = found.empty();
  for (const Text& text : texts) {
    if (isPart && text.english.find(words) != text.english.npos) add(LongestPiece(text.shown));
  }
  add(words);
  return found;
}

}  // namespace

// The reference stays good, as a std::map does not move its entries when others are added.
const std::vector<std::string>& AsShown(const std::string& words) {
  static std::map<std::string, std::vector<std::string>> known;
  auto place = known.find(GetLanguage() + words);
  if (place != known.end()) return place->second;
  std::vector<std::string> shown{words};
  if (GetLanguage() != "English" && !words.empty()) shown = Translate(words);
  return known[GetLanguage() + words] = std::move(shown);
}
