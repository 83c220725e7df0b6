/*
 * Finds listed words in a text by comparing code points in lower case. One list serves the whole
 * program: setting the words replaces it, and both queries walk it word by word. Masking keeps two
 * copies of a text, a lowered one to search in and one as written to give back, and stars the same
 * places in both.
 */
#include "data/BadWordFilter.h"

#include <clocale>
#include <cwctype>
#include <ranges>
#include <vector>

#include "core/Parse.h"
#include "data/Document.h"
#include "engine/base/Log.h"
#include "engine/text/Utf8.h"

namespace {

using Text = std::u32string;

std::vector<Text> badWords;
bool isInited = false;

void WarnOfNone() {
  if (!isInited) LogWarning("BadWordFilter not initialized!");
}

// Letters of all scripts, whatever the language of the device is.
Text ToLower(std::string_view text) {
  static const locale_t everywhere = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  Text lower = ToCodePoints(text);
  // One code point becomes exactly one, so a place found in the lowered copy is the same place in
  // the original.
  for (char32_t& c : lower) c = char32_t(towlower_l(wint_t(c), everywhere));
  return lower;
}

}  // namespace

Routine BadWordFilter::Init() {
  if (isInited) co_return;
  std::string document;
  try {
    co_await ReadDocument("texts/BannedKeywords.txt", &document);
  } catch (const std::exception&) {
    // isInited stays false here, so the next Init tries again.
    LogWarning("Failed to load banned keywords");
    co_return;
  }
  SetWords(document);
  LogInfo("Loaded {} bad words", std::ranges::count(document, ',') + 1);
}

void BadWordFilter::SetWords(std::string_view words) {
  isInited = true;
  badWords.clear();
  for (auto part : words | std::views::split(',')) {
    // An empty piece, as in "a,,b", fails the test below too: find would match it at 0 without
    // end.
    Text word = ToLower(Utility::Trim({part.begin(), part.end()}));
    // Masking one of asterisks would never end.
    if (word.find_first_not_of(U'*') != word.npos) badWords.push_back(std::move(word));
  }
}

std::string BadWordFilter::FilterString(std::string_view text) {
  WarnOfNone();
  Text shown = ToCodePoints(text), lower = ToLower(text);
  for (const Text& word : badWords) {
    // With the word "bad", "xBADx" is searched as "xbadx": at is 1 and both copies get stars from
    // 1 to 3. Without them in the lowered copy the same place would be found again.
    for (size_t at; (at = lower.find(word)) != lower.npos;) {
      lower.replace(at, word.size(), word.size(), U'*');
      shown.replace(at, word.size(), word.size(), U'*');
    }
  }
  return ToUtf8(shown);
}

bool BadWordFilter::ContainsBadWord(std::string_view text) {
  WarnOfNone();
  Text lower = ToLower(text);
  return std::ranges::any_of(badWords, [&](const Text& word) { return lower.find(word) != lower.npos; });
}
