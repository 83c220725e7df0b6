/*
 * Checks the texts of the game in both languages: their wording, placeholders, tags and length,
 * and that each key used by code, layouts, tunables and room kinds exists. ReadTexts, ReadNames
 * and ReadRows collect what the other methods compare with, so they have to see all their files
 * first: CheckKey looks into `words`, CheckToasts into `slow`, CheckNamed into `names` and
 * CheckRows into `localized`. CheckForms holds the rules common to strings and table rows. The
 * plain functions on top work on a single text or a piece of code and keep no state.
 */
#include "checks/Texts.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <regex>
#include <set>
#include <sstream>

#include "core/Parse.h"
#include "data/MapType.h"
#include "engine/base/Color.h"
#include "engine/draw/Picture.h"
#include "pack/Pack.h"
#include "rules/RoomKinds.h"

namespace {

// Outside of placeholders and tags
std::string WordsOf(const std::string& text) {
  static const std::regex marks(R"(\{[^}]*\}|<[^>]*>|#\w+|\\n)");
  return std::regex_replace(text, marks, "");
}
bool HasWords(const std::string& text) {
  // Two letters in a row make a word, so "{0}/{1}" or "x3" needs no translation.
  static const std::regex word("[A-Za-z]{2}");
  return std::regex_search(WordsOf(text), word);
}

// In the second for which a toast is there. A Korean letter is a syllable.
bool IsQuicklyRead(const std::string& text, const std::string& korean) {
  constexpr int letters = 30, syllables = 22;
  auto count = [](const std::string& words) {
    // Counts characters, not bytes: the bytes that continue a UTF-8 character begin with the bits
    // 10 and are left out, so a Korean syllable of three bytes counts once. Spaces and signs count
    // too.
    return std::ranges::count_if(WordsOf(words), [](char c) { return (c & 0xC0) != 0x80; });
  };
  return count(text) <= letters && count(korean) <= syllables;
}

// "Popup_Clan" and "Close", but not "x3", "MAX" or "12/20"
bool LooksLikeKey(std::string_view text) {
  auto isSmall = [](unsigned char c) { return std::islower(c) || c == '_'; };
  // The order matters: for an empty text any_of is false, so `text[0]` is not reached.
  return std::ranges::all_of(text, IsOfName) && std::ranges::any_of(text, isSmall) && std::isupper(text[0]);
}

// By the last word of its name: text, txtEmpty.text, TextTimeLeft.formatKey
bool TakesText(std::string_view attribute) {
  static const std::set<std::string_view> names{"text", "title", "question", "yes",       "no",
                                                "hint", "empty", "key",      "formatKey", "replaceText"};
  // Without a dot rfind gives npos, and npos + 1 is 0, which leaves the whole name.
  return names.contains(attribute.substr(attribute.rfind('.') + 1));
}

// The literals that the first argument may be; `code` begins behind the bracket.
std::vector<std::string_view> FirstArgument(std::string_view code) {
  std::vector<std::string_view> literals;
  char before = '(';
  for (size_t i = 0, depth = 0; i < code.size(); i++) {
    char c = code[i];
    if (c == '"') {
      size_t begin = i + 1;
      // A backslash skips the character behind it, so an escaped quote does not end the literal.
      for (i = begin; i < code.size() && code[i] != '"'; i++) i += code[i] == '\\';
      size_t next = code.find_first_not_of(" \n", i + 1);
      bool isWhole = next != code.npos && std::string_view(",):").find(code[next]) != code.npos;
      if (depth == 0 && isWhole && std::string_view("(?:").find(before) != code.npos)
        literals.push_back(code.substr(begin, i - begin));
    }
    // Must come before the count of brackets: the call's own closing bracket ends the loop at
    // depth 0, so the unsigned `depth` does not fall below zero.
    if (depth == 0 && (c == ',' || c == ')')) break;
    depth += (c == '(') - (c == ')');
    if (c != ' ' && c != '\n') before = c;
  }
  return literals;
}

// Up to the bracket that closes the call; `code` begins behind the one that opens it.
std::string_view ArgumentsOf(std::string_view code) {
  size_t end = 0;
  // From `L("A", n), 2); x` it returns `L("A", n), 2`, without the last bracket. If the call is
  // not closed, everything up to the end is returned.
  for (int depth = 0; end < code.size() && (depth > 0 || code[end] != ')'); end++)
    depth += (code[end] == '(') - (code[end] == ')');
  return code.substr(0, end);
}

// ShowToast(L("Key", name), 2) stays for longer.
bool HasTime(std::string_view arguments) {
  // Only a comma outside of all inner brackets and braces separates arguments of the toast itself;
  // the one within L(...) is at depth 1.
  int depth = 0;
  return std::ranges::any_of(arguments, [&](char c) {
    depth += (c == '(' || c == '{') - (c == ')' || c == '}');
    return c == ',' && depth == 0;
  });
}

// The numbers of its placeholders: {0} and {1:#,##0}
std::set<std::string> Filled(std::string_view text) {
  static const std::regex placeholder(R"(\{(\d+)[^}]*\})");
  std::set<std::string> numbers;
  for (std::cregex_iterator one(text.begin(), text.end(), placeholder), end; one != end; ++one)
    numbers.insert((*one)[1]);
  return numbers;
}

// "pets" for "Pet"
bool IsSameWord(std::string_view one, std::string_view other) {
  // Takes one "s" off both sides, so singular and plural match whichever of them the glossary has.
  auto single = [](std::string_view word) { return word.substr(0, word.size() - word.ends_with('s')); };
  return std::ranges::equal(single(one), single(other),
                            [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); });
}

// In small or capital letters, but not as a part of another English word
bool Says(std::string_view text, std::string_view word) {
  // At the start of the text `at - 1` wraps round to the greatest size_t, which is not below the
  // size, so the start counts as the edge of a word.
  auto isLetter = [&](size_t at) { return at < text.size() && std::isalpha(static_cast<unsigned char>(text[at])); };
  auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
  // A hit inside another word does not end the search: for "cat" in "Category cat" the hit at 0 is
  // followed by "e", and the one at 9 counts.
  for (auto from = text.begin();; ++from) {
    from = std::search(from, text.end(), word.begin(), word.end(), isSame);
    if (from == text.end()) return false;
    const auto at = size_t(from - text.begin());
    if (!isLetter(at - 1) && !isLetter(at + word.size())) return true;
  }
}

// "{0}을(를)" is chosen by the word that is filled in: core/Format.cpp has both forms of some particles.
bool HasFixedParticle(std::string_view korean) {
  // The particles are alternatives and not a [class], because std::regex compares single bytes
  // here and a Korean letter has several. In "{0}을(를)" a bracket follows 을, so it does not match;
  // "{0}을 " does.
  static const std::regex particle("\\}(을|를|이|가|은|는|으로|로|와|과)([ .,?!:<]|$)|와\\(과\\)|과\\(와\\)");
  return std::regex_search(korean.begin(), korean.end(), particle);
}

// The game says 합니다 and 하세요; those who live in it speak as they like.
bool IsSpeech(std::string_view key) {
  static const std::regex speech("Speech|Dialog|Talk|Greetings|Resident|GUIDE|Title");
  return std::regex_search(key.begin(), key.end(), speech);
}
bool IsPlainSpeech(std::string_view korean) {
  // Two endings are not polite enough: 다 without 니 before it, as in 한다, and 요 behind one of the
  // listed syllables, as in 해요. 합니다 passes because the first group ends with 니, and 하세요 because 세
  // is not listed.
  static const std::regex plainEnd("(\\S*)다([.!?<]|$)|(어|아|여|해|예|에)요([.!?<]|$)");
  for (std::cregex_iterator one(korean.begin(), korean.end(), plainEnd), last; one != last; ++one)
    if ((*one)[3].matched || !(*one)[1].str().ends_with("니")) return true;
  return false;
}

// The game says "can't"; things and those who live in it take their time.
bool IsShort(std::string_view text) {
  static const std::regex taken("n't\\b");
  return std::regex_search(text.begin(), text.end(), taken);
}
bool IsLong(std::string_view text) {
  // Finds only the forms that have a short one in use, with a small or capital first letter and a
  // single space before "not".
  static const std::regex whole(
      "\\b([Cc]annot|([Dd]o|[Dd]oes|[Dd]id|[Ii]s|[Aa]re|[Hh]as|[Hh]ave|[Ww]ill|[Cc]ould) not)\\b");
  return std::regex_search(text.begin(), text.end(), whole);
}

// What is above on a phone that is held upright is beside it on its side.
bool PointsAtPlace(std::string_view korean) {
  return korean.find("위에서 ") != korean.npos || korean.find("아래에서 ") != korean.npos;
}

}  // namespace

// Two rules for each word of the glossary: a text that consists of just this word must have its
// Korean counterpart in the translation, and the words under Never may not occur anywhere in
// either language.
void TextFaults::CheckWords(const std::string& where, std::string_view text, std::string_view korean) {
  for (pugi::xml_node word : glossary.children()) {
    const std::string_view english = word.attribute("English").value(), own = word.attribute("Korean").value();
    if (!korean.empty() && IsSameWord(text, english) && korean.find(own) == korean.npos)
      faults.push_back(fmt::format("{}: {} is {} in Korean", where, text, own));
    for (pugi::xml_node never : word.children("Never"))
      if (Says(text, never.child_value()) || Says(korean, never.child_value()))
        faults.push_back(fmt::format("{} says {} for {}", where, never.child_value(), english));
  }
}

// "Kiln Lord", but not "Steady hand" or "Rest", which say something else in a sentence
void TextFaults::ReadNames(const Source& table) {
  // Needs a capital at the beginning and at least one further word, which is a small linking word
  // or begins with a capital as well. "Steady hand" fails at its second word, and "Rest" has none.
  static const std::regex title("[A-Z][\\w']+( (of|the|on|a|[A-Z][\\w']*))+");
  for (const char* kind : {"Item", "Unit", "Map"}) {
    for (pugi::xml_node row : table.Root().children(kind)) {
      const std::string name = row.attribute("Name").value(), korean = row.attribute("Name_Korean").value();
      // Rows of the same English name may differ in Korean; CheckNamed accepts any of these forms.
      if (!korean.empty() && std::regex_match(name, title)) names[name].insert(korean);
    }
  }
}

void TextFaults::CheckNamed(const std::string& where, std::string_view text, std::string_view korean) {
  // Works on a copy, from which each name found is taken out. That helps only if a longer name
  // comes before the shorter one it contains, so the order of `names` matters.
  std::string rest(text);
  for (auto& [name, own] : names) {
    const size_t at = rest.find(name);
    if (at == rest.npos) continue;
    rest.replace(at, name.size(), " ");  // a shorter name may be a part of it
    if (std::ranges::none_of(own, [&](auto& one) { return korean.find(one) != korean.npos; }))
      faults.push_back(fmt::format("{}: {} is {} in Korean", where, name, *own.begin()));
  }
}

// Needs the glossary and all names before the first call. An empty `korean` skips the comparisons
// between the languages; ReadTexts and CheckRows report a missing translation themselves.
void TextFaults::CheckForms(const std::string& where, std::string_view text, std::string_view korean) {
  CheckWords(where, text, korean);
  if (!korean.empty()) CheckNamed(where, text, korean);
  // Groups 1 and 2 belong to a colour, 3 and 4 to a picture, and only one pair matches at a time.
  // A value with "{" in it is filled in later, so such a tag does not match and is not checked.
  static const std::regex tag(R"re(<(color)=([^>{]*)>|<(sprite) name="?([^">{]*)"?>)re");
  if (!korean.empty() && Filled(text) != Filled(korean)) faults.push_back(where + " has other placeholders in Korean");
  if (HasFixedParticle(korean)) faults.push_back(where + " has a Korean particle that does not fit every word");
  for (std::string_view words : {text, korean}) {
    for (std::cregex_iterator one(words.begin(), words.end(), tag), end; one != end; ++one) {
      Color color;
      if ((*one)[1].matched && !Color::Parse((*one)[2].str(), color))
        faults.push_back(fmt::format("{}: there is no colour {}", where, (*one)[2].str()));
      if ((*one)[3].matched && !HasPicture((*one)[4].str()))
        faults.push_back(fmt::format("{}: there is no picture {}", where, (*one)[4].str()));
    }
  }
}

void TextFaults::ReadTexts(const Source& strings) {
  for (auto& found : strings.Root().select_nodes(".//String")) {
    pugi::xml_node text = found.node();
    std::string key = text.attribute("Key").value();
    // Both languages in one string, so that CheckButtons finds two keys equal only if they read
    // the same in each.
    const std::string all = std::string(text.child_value()) + "/" + text.attribute("Korean").value();
    // `Also` is a second key of the same text. Without it the entry goes to the empty key, which
    // CheckKey does not look up.
    words[key] = words[text.attribute("Also").value()] = all;
    const std::string where = fmt::format("{}: {}", strings.At(text), key);
    if (!text.attribute("Stays").as_bool() && !IsQuicklyRead(text.child_value(), text.attribute("Korean").value())) {
      // Being slow is no fault yet, since most texts are not known to be toasts here; CheckToasts
      // reports those that code shows as one. A key with "-" in front is judged at once.
      slow[key] = where;
      if (key.starts_with('-')) faults.push_back(where + " takes longer to read than a toast is there");
    }
    // Texts without words, such as "{0}/{1}", and those marked AnyLanguage may go without Korean.
    if (!*text.attribute("Korean").value() && !text.attribute("AnyLanguage").as_bool() && HasWords(text.child_value()))
      faults.push_back(where + " has no Korean");
    CheckForms(where, text.child_value(), text.attribute("Korean").value());
    // The rule turns round with the speaker: a spoken text is at fault for "can't", any other for
    // "cannot".
    if (IsSpeech(key) ? IsShort(text.child_value()) : IsLong(text.child_value()))
      faults.push_back(where + (IsSpeech(key) ? " says n't, and is spoken" : " says not, and could say n't"));
    if (PointsAtPlace(text.attribute("Korean").value()))
      faults.push_back(where + " says above or below, which a phone on its side shows beside it");
    if (!IsSpeech(key) && IsPlainSpeech(text.attribute("Korean").value()))
      faults.push_back(where + " is not as polite in Korean as the game is");
  }
}

void TextFaults::CheckServers(const Source& strings, int servers) {
  for (auto& found : strings.Root().select_nodes(".//String")) {
    const std::string_view key = found.node().attribute("Key").value();
    if (key != "CHAIN_1" && !key.ends_with("_Server1")) continue;
    // The last character of the key is replaced by the number: with three servers "Shop_Server1"
    // asks for "Shop_Server2" and "Shop_Server3". With one server nothing is asked for.
    for (int server = 2; server <= servers; server++)
      CheckKey(strings.At(found.node()), fmt::format("{}{}", key.substr(0, key.size() - 1), server));
  }
}

void TextFaults::CheckName(const Source& table, pugi::xml_node row) {
  static const std::set<std::string_view> kinds{"MATERIAL", "TICKET", "UTILITY", "POTION", "WEAPON",
                                                "FISH",     "CROP",   "STAT",    "GACHA"};
  if (!kinds.contains(row.attribute("Type").value())) return;
  for (const char* language : {"Name", "Name_Korean"}) {
    const std::string name = row.attribute(language).value();
    // try_emplace keeps the first row of a name, so `other` is that one, or `row` itself, whose
    // sprite is the same. Items may share a name if they share the picture. The nodes are only
    // handles, so the tables must live as long as `things`.
    const pugi::xml_node other = things.try_emplace(name, row).first->second;
    if (!name.empty() && row.attribute("Sprite").value() != std::string_view(other.attribute("Sprite").value()))
      faults.push_back(fmt::format("{}: Item {} and item {} are both called {}", table.At(row),
                                   row.attribute("ID").value(), other.attribute("ID").value(), name));
  }
}

void TextFaults::ReadRows(const Source& table) {
  for (auto& found : table.Root().select_nodes(".//@*")) {
    const std::string_view field = found.attribute().name();
    // One "Name_Korean" anywhere makes "Name" a field that needs Korean in all rows, so all tables
    // have to be read before CheckRows.
    if (field.ends_with("_Korean")) localized.emplace(field.substr(0, field.rfind('_')));
  }
}

void TextFaults::CheckRows(const Source& table) {
  for (pugi::xml_node row : table.Root().children()) {
    if (row.name() == std::string_view("Audio")) continue;  // their names are for code
    CheckName(table, row);
    // The first pass looks for fields that lack their Korean. The attributes of a UI element are
    // exempt from this, but not from the second pass, which checks the translations that are
    // there.
    for (auto& found : row.select_nodes("descendant-or-self::*[not(self::UI)]/@*")) {
      std::string field = found.attribute().name();
      if (localized.contains(field) && !found.parent().attribute((field + "_Korean").c_str()) &&
          HasWords(found.attribute().value()))
        faults.push_back(fmt::format("{}: {} {} has no {}_Korean", table.At(found.parent()), row.name(),
                                     row.first_attribute().value(), field));
    }
    for (auto& found : row.select_nodes("descendant-or-self::*/@*")) {
      std::string_view field = found.attribute().name();
      if (!field.ends_with("_Korean")) continue;
      const std::string english(field.substr(0, field.rfind('_')));
      const std::string where =
          fmt::format("{}: {} of {} {}", table.At(found.parent()), english, row.name(), row.first_attribute().value());
      // If the English attribute is missing, pugixml gives an empty text and not null.
      const char* text = found.parent().attribute(english.c_str()).value();
      CheckForms(where, text, found.attribute().value());
      if (IsShort(text)) faults.push_back(where + " says n't, and is no text of a screen");
    }
  }
}

void TextFaults::CheckCode(const std::string& file, std::string_view code) {
  // Begins at 1 so that there is a character before the call to look at.
  for (size_t at = 1; (at = code.find("L(", at)) != code.npos; at += 2) {
    std::string_view before = code.substr(0, at);
    // On the first line rfind gives npos, and adding 1 makes that 0, the start of the code.
    bool isComment = before.find("//", before.rfind('\n') + 1) != before.npos;
    // A letter, digit or "_" before the L means that it is the end of a longer name.
    if (IsOfName(before.back()) || isComment) continue;
    for (std::string_view key : FirstArgument(code.substr(at + 2)))
      CheckKey(fmt::format("{}:{}", file, LineAt(code, at)), key);
  }
}

void TextFaults::CheckToasts(const std::string& file, std::string_view code) {
  // What a rule has against it, and what a button tells that is off; what a toast says by itself
  static const std::regex reason(R"re((?:StatusCode::\w+|\bUpdate\([^;{]*), "(\w+)")re"),
      call(R"(\b(ToToast|ShowToast)\()"), literal(R"re("(\w+)")re");
  auto each = [](std::string_view text, const std::regex& what, auto&& tell) {
    for (std::cregex_iterator one(text.begin(), text.end(), what), end; one != end; ++one) tell(*one);
  };
  auto check = [&](const std::cmatch& key) {
    const std::string begin = key[1];  // the whole, or "Popup_Craft_Alert_" + NameOf(reason)
    // The keys are sorted, so all that start with `begin` follow each other from lower_bound on.
    // "Popup_Craft_Alert_" reports each slow text with that beginning; a key without "_" at its
    // end reports only itself.
    for (auto text = slow.lower_bound(begin); text != slow.end() && text->first.starts_with(begin); ++text)
      if (text->first == begin || begin.ends_with('_'))
        faults.push_back(fmt::format("{} takes longer to read than the toast of {} is there", text->second, file));
  };
  each(code, reason, check);
  each(code, call, [&](const std::cmatch& one) {
    const std::string_view arguments = ArgumentsOf(code.substr(size_t(one.position() + one.length())));
    // ShowToast with a time of its own may show a slow text; ToToast is checked whatever its
    // arguments are.
    if (one[1] == "ToToast" || !HasTime(arguments)) each(arguments, literal, check);
  });
}

void TextFaults::CheckRoomKinds() {
  for (const RoomKind& kind : RoomKinds()) {
    // Only a listed kind needs a name, but the failure of each kind is checked; an empty one
    // passes CheckKey.
    if (kind.isListed) CheckKey("src/rules/RoomKinds.cpp:1", fmt::format("Map_Type_{}", NameOf(kind.type)));
    CheckKey("src/rules/RoomKinds.cpp:1", kind.failure);
  }
}

void TextFaults::CheckSpeeches(const Source& tunables) {
  for (auto& found : tunables.Root().select_nodes("StringArray[starts-with(@Key,'Speech_')]")) {
    // The element holds keys separated by commas. They are trimmed, since the lookup is exact.
    std::istringstream keys(found.node().child_value());
    for (std::string key; std::getline(keys, key, ',');) CheckKey(tunables.At(found.node()), Utility::Trim(key));
  }
}

void TextFaults::CheckLayout(const Source& layout) {
  for (auto& found : layout.Root().select_nodes("descendant-or-self::*/@*")) {
    pugi::xml_attribute attribute = found.attribute();
    if (layout.path.find("maps/") != layout.path.npos && attribute.name() == std::string_view("key"))
      continue;  // of a MapObject
    // Both tests are needed: other attributes hold names that look like keys, and a text may also
    // be plain, like "12/20".
    if (TakesText(attribute.name()) && LooksLikeKey(attribute.value()))
      CheckKey(layout.At(found.parent(), attribute.value()), attribute.value());
  }
}

void TextFaults::CheckButtons(const Source& layout, const Titles& titles) {
  // Compares what is read and not the keys, so two keys with the same words in both languages are
  // fine. A key without a text stands for itself.
  auto wordsOf = [&](const std::string& key) { return words.contains(key) ? words.at(key) : key; };
  for (auto& found : layout.Root().select_nodes("//RoundButton[@text]|//MenuButton[@text]")) {
    const std::string opens = found.node().attribute("ScreenButton.opens").value(),
                      text = found.node().attribute("text").value();
    // What follows a colon is not part of the window's name: "Popup_Clan:2" is looked up as
    // "Popup_Clan". A window without a known title is skipped.
    auto title = titles.find(opens.substr(0, opens.find(':')));
    if (title != titles.end() && wordsOf(text) != wordsOf(title->second))
      faults.push_back(
          fmt::format("{}: {} opens a window with another name, {}", layout.At(found.node()), text, title->second));
  }
}

// The common end of all checks of keys. An empty key is no fault, so callers need not test for it;
// `words` must be complete, or keys of files not yet read are reported.
void TextFaults::CheckKey(const std::string& where, std::string_view key) {
  if (!key.empty() && !words.contains(key)) faults.push_back(fmt::format("{}: there is no text {}", where, key));
}
