#include "platform/Language.h"

#include <algorithm>
#include <iterator>
#include <map>

namespace {

using enum SystemLanguage;

struct Code {
  std::string_view code;
  SystemLanguage language;
};
constexpr Code codes[] = {
    {"af", Afrikaans},  {"ar", Arabic},        {"be", Belarusian}, {"bg", Bulgarian},     {"bs", SerboCroatian},
    {"ca", Catalan},    {"cs", Czech},         {"da", Danish},     {"de", German},        {"el", Greek},
    {"en", English},    {"es", Spanish},       {"et", Estonian},   {"eu", Basque},        {"fi", Finnish},
    {"fo", Faroese},    {"fr", French},        {"he", Hebrew},     {"hi", Hindi},         {"hr", SerboCroatian},
    {"hu", Hungarian},  {"id", Indonesian},    {"in", Indonesian}, {"is", Icelandic},     {"it", Italian},
    {"iw", Hebrew},     {"ja", Japanese},      {"ko", Korean},     {"lt", Lithuanian},    {"lv", Latvian},
    {"nb", Norwegian},  {"nl", Dutch},         {"nn", Norwegian},  {"no", Norwegian},     {"pl", Polish},
    {"pt", Portuguese}, {"ro", Romanian},      {"ru", Russian},    {"sh", SerboCroatian}, {"sk", Slovak},
    {"sl", Slovenian},  {"sr", SerboCroatian}, {"sv", Swedish},    {"th", Thai},          {"tr", Turkish},
    {"uk", Ukrainian},  {"vi", Vietnamese},
};

// What follows "zh" where people write traditional characters.
constexpr std::string_view traditional[] = {"Hant", "TW", "HK", "MO"};

// Best first
constexpr std::string_view fontFamilies[] = {"roboto", "noto", "nanum", "droid", "arial"};
constexpr std::string_view otherStyles[] = {"bold", "italic", "heavy", "light", "thin"};

std::string LowerCase(std::string text) {
  for (char& c : text) c = c >= 'A' && c <= 'Z' ? char(c + 'a' - 'A') : c;
  return text;
}

}  // namespace

SystemLanguage FindLanguage(std::string_view code, std::string_view country) {
  if (code == "zh") {
    bool isTraditional = std::ranges::any_of(traditional, [&](auto sign) { return country.starts_with(sign); });
    return isTraditional ? ChineseTraditional : ChineseSimplified;
  }
  auto found = std::ranges::find(codes, code, &Code::code);
  return found == std::end(codes) ? Unknown : found->language;
}

std::vector<std::string> FallbackFonts(const std::vector<std::string>& installed) {
  std::multimap<size_t, std::string> ranked;
  for (const std::string& path : installed) {
    std::string name = LowerCase(path);
    auto isIn = [&](std::string_view word) { return name.find(word) != name.npos; };
    auto family = std::ranges::find_if(fontFamilies, isIn);
    if (family == std::end(fontFamilies) || std::ranges::any_of(otherStyles, isIn)) continue;
    ranked.emplace(family - fontFamilies, path);
  }
  std::vector<std::string> fonts;
  for (auto& [rank, path] : ranked) {
    if (std::ranges::find(fonts, path) == fonts.end()) fonts.push_back(path);
  }
  return fonts;
}
