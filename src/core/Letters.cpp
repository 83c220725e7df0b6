#include "core/Letters.h"

#include <clocale>
#include <cwctype>

#include "engine/text/Utf8.h"

namespace {

std::string ToUpper(std::string_view text) {
  static const locale_t anyAlphabet = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::u32string codes = ToCodePoints(text);
  for (char32_t& code : codes) code = char32_t(towupper_l(wint_t(code), anyAlphabet));
  return ToUtf8(codes);
}

}  // namespace

std::string Utility::ToTitleCase(std::string_view text) {
  const std::string_view first = CutCodePoints(text, 0, 1);
  return ToUpper(first).append(text.substr(first.size()));
}

std::string Utility::ToCamelCase(std::string_view text) { return ToTitleCase(ToLowerFast(std::string(text))); }
