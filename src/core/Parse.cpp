/*
 * Cuts blanks from the ends of texts, packs versions into one number and turns written line breaks
 * into real ones.
 */
#include "core/Parse.h"

#include <algorithm>

std::string_view Utility::Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n";
  size_t first = std::min(text.find_first_not_of(blanks), text.size());
  // With nothing but blanks, the search gives npos and the count wraps around, yet substr starts
  // at the end and gives an empty text.
  text = text.substr(first, text.find_last_not_of(blanks) - first + 1);
  // The wide blanks consist of bytes from 0x80 up, so a text with ASCII at both ends is done.
  if (text.empty() || ((text.front() | text.back()) & 0x80) == 0) return text;
  // The keyboards of players have wider ones, too.
  for (std::string_view blank : {"\u00A0", "\u2002", "\u2003", "\u2009", "\u202F", "\u3000"}) {
    if (text.starts_with(blank)) return Trim(text.substr(blank.size()));
    if (text.ends_with(blank)) return Trim(text.substr(0, text.size() - blank.size()));
  }
  return text;
}

int Utility::GetVersionInt(std::string_view version) {
  unsigned sum = 0;
  for (bool isLast = false; !isLast;) {
    size_t end = version.find('.');
    isLast = end == version.npos;
    sum = sum * 1000 + unsigned(Parse<int>(version.substr(0, end)));
    if (!isLast) version.remove_prefix(end + 1);
  }
  return int(sum);
}

std::string Utility::WithLineBreaks(std::string_view text) {
  std::string result(text);
  for (size_t at = 0; (at = result.find("\\n", at)) != result.npos; at++) result.replace(at, 2, "\n");
  return result;
}
