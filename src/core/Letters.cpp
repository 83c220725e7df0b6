/*
 * Changes the case of UTF-8 text by code points, so letters of several bytes stay whole.
 */
#include "core/Letters.h"

#include <locale.h>
#include <wctype.h>

#include "engine/text/Utf8.h"

static locale_t AllLetters() {
  // Made once and kept. It is null where the system lacks this locale, and then letters stay as
  // they are.
  static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return letters;
}

static char32_t Upper(char32_t letter) {
  return AllLetters() ? char32_t(towupper_l(wint_t(letter), AllLetters())) : letter;
}

static char32_t Lower(char32_t letter) {
  return AllLetters() ? char32_t(towlower_l(wint_t(letter), AllLetters())) : letter;
}

std::string Utility::ToTitleCase(std::string_view text) {
  std::u32string letters = ToCodePoints(text);
  if (!letters.empty()) letters[0] = Upper(letters[0]);
  return ToUtf8(letters);
}

std::string Utility::ToCamelCase(std::string_view text) {
  std::u32string letters = ToCodePoints(text);
  // Comparing addresses finds the first letter: "hELLO World" becomes "Hello world", where
  // ToTitleCase gives "HELLO World".
  for (char32_t& letter : letters) letter = &letter == &letters[0] ? Upper(letter) : Lower(letter);
  return ToUtf8(letters);
}
