/*
 * Finds what the servers say, and what items are called, in the language of one player. Texts and
 * item names are read from the content by language and held in two maps that a start of the
 * servers empties. Words to be read later are kept as a key and its values with tabs between;
 * Translate makes a sentence of them once the reader is known. Refusals try the text of their own
 * key first and that of their status after it.
 */
#include "server/Words.h"

#include <harfbuzz/hb.h>

#include <algorithm>
#include <map>
#include <ranges>
#include <vector>

#include "core/Cipher.h"
#include "core/Config.h"
#include "core/Format.h"
#include "core/Localization.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/XmlRecords.h"
#include "engine/files/Content.h"
#include "engine/text/Utf8.h"
#include "net/messages/notices.pb.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"

namespace {

using Names = std::map<int, std::string>;  // of items, by id
// IsOneLine refuses this character and the tab, so a name that has passed it can neither pose as
// an item nor add a value.
constexpr char itemMark = '\v';            // before an id that is kept for later

// By language. They are read when they are first needed, and anew at each start.
std::map<std::string, Localizer> texts;
std::map<std::string, Names> names;

std::optional<std::string> Read(const std::string& document) {
  auto read = FindContent(document);
  std::optional<std::string> stored = read ? read() : std::nullopt;
  if (stored) stored = Utility::DecodeText(std::move(*stored), Config::Get());
  return stored;
}

// Without the document this knows no text, and lookups fall back to the keys themselves.
Localizer ReadTexts(const std::string& language) {
  std::optional<std::string> stored = Read("texts/Strings.xml");
  return stored ? Localizer(std::move(*stored), language) : Localizer();
}

// The tables that the program has loaded know them in one language only.
Names ReadNames(const std::string& language) {
  Names found;
  std::optional<std::string> stored = Read("tables/Items.xml");
  if (!stored) return found;
  XmlRecords rows(std::move(*stored), "Items");
  while (pugi::xml_node row = rows.Next()) {
    // A row without a column for the language gives its plain Name. A column that is there but
    // empty stays empty here, and NameFor then takes the name of the loaded row.
    const pugi::xml_attribute own = row.attribute(("Name_" + language).c_str());
    found[row.attribute("ID").as_int()] = (own ? own : row.attribute("Name")).value();
  }
  return found;
}

std::string LanguageOf(Account* account) {
  return account && !account->Record().language().empty() ? account->Record().language() : "English";
}

template <class Words>
const Words& InLanguage(std::map<std::string, Words>& known, const std::string& language, auto read) {
  // What is returned lives in the map, and a later call for the same map may empty it first. So
  // copy what is needed before looking up again.
  constexpr size_t mostLanguages = 32;  // clients may name any
  if (known.size() > mostLanguages) known.clear();
  if (!known.contains(language)) known.emplace(language, read(language));
  return known.at(language);
}

// For the key Refusal_Other and an English reader it tries Refusal_Other_English, then
// Refusal_Other. Null if neither is there; the pointer lasts only until the next lookup.
const std::string* Find(Account* account, const std::string& key) {
  const std::string language = LanguageOf(account);
  const Localizer& known = InLanguage(texts, language, ReadTexts);
  const std::string* own = known.TryGetPlain(key + "_" + language);
  return own ? own : known.TryGetPlain(key);
}

// HarfBuzz numbers control and format characters first and the separators, spaces among them,
// last, so a range picks what lies between. A non-spacing mark needs a letter to sit on and does
// not count by itself.
bool IsSeen(char32_t code) {
  constexpr std::u32string_view emptyLetters = U"\u115F\u1160\u2800\u3164\uFFA0";  // of Korean and braille
  const hb_unicode_general_category_t kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), code);
  const bool isDrawn = kind > HB_UNICODE_GENERAL_CATEGORY_FORMAT && kind < HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR;
  return isDrawn && kind != HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK &&
         emptyLetters.find(code) == emptyLetters.npos;
}

const OnServersStart onServersStart{[](LocalServers&) {
  texts.clear();
  names.clear();
}};

}  // namespace

bool IsOneLine(std::string_view text) {
  return std::ranges::none_of(ToCodePoints(text), [](char32_t code) {
    // U+2028 and U+2029 break lines just as a line feed does. U+FFFD, refused below, is what
    // decoders commonly put in place of broken bytes.
    bool isControl = code < 0x20 || (code >= 0x7F && code < 0xA0) || code == 0x2028 || code == 0x2029;
    return isControl || code == 0xFFFD || (code >= 0xD800 && code < 0xE000);
  });
}

// An empty text is one line but no name, since nothing in it can be seen.
bool IsName(std::string_view text) { return IsOneLine(text) && std::ranges::any_of(ToCodePoints(text), IsSeen); }

std::string WordsFor(Account* account, const std::string& key) {
  const std::string* text = Find(account, key);
  return text ? *text : key;
}

void Translate(Account& reader, std::string& words) {
  // A key without values has no tab, so only this beginning tells it from plain words, which are
  // left as they are.
  if (!words.starts_with("Resident") && words.find('\t') == words.npos) return;
  std::vector<std::string> parts;
  for (auto part : words | std::views::split('\t')) parts.emplace_back(part.begin(), part.end());
  for (std::string& part : parts) {
    // With the id 12 after the mark, the part becomes the name of item 12 in the reader's
    // language.
    const bool isItem = part.starts_with(itemMark);
    const ResourceItem* row = isItem ? ResourceItem::Get(std::atoi(part.c_str() + 1)) : nullptr;
    if (row) part = NameFor(&reader, *row);
  }
  // The first part is the key. There is always one, as empty words have returned above.
  const std::vector<FormatArgument> names(parts.begin() + 1, parts.end());
  words = Utility::SFormat(WordsFor(&reader, parts[0]), names);
}

std::string NameForLater(const ResourceItem& row) { return itemMark + std::to_string(row.id); }

std::string NameFor(Account* account, const ResourceItem& row) {
  const Names& known = InLanguage(names, LanguageOf(account), ReadNames);
  auto found = known.find(row.id);
  return found == known.end() || found->second.empty() ? row.name : found->second;
}

std::string WordsFor(Account* account, const Verdict& refusal) {
  const std::vector<FormatArgument> numbers(refusal.numbers.begin(), refusal.numbers.end());
  const std::string* why = Find(account, refusal.textKey);
  // Words that name a row of the tables are finished where the rule is asked: in the language of the program, if it has
  // texts. Then the status says it.
  if (auto words = why ? Utility::TryFormat(*why, numbers) : std::nullopt) return *words;
  // Here the key is itself the finished sentence, which only readers of the program's own language
  // should get.
  if (!why && !refusal.textKey.empty() && LanguageOf(account) == GetLanguage()) return refusal.textKey;
  const std::string* text = Find(account, std::to_string(refusal.status));
  // If even this key has no text, the other WordsFor gives back the key, so something is said.
  return text ? *text : WordsFor(account, "Refusal_Other");
}

network::ShowToast ToastOf(const std::string& text, float seconds) {
  network::ShowToast toast;
  toast.set_text(text);
  toast.set_duration(seconds);
  return toast;
}
