#pragma once
// UTF-8 text by code points. Every byte that is no valid UTF-8 counts as one character of its own, U+FFFD.
#include <cstddef>
#include <string>
#include <string_view>

// Takes the first code point off `text`, which must not be empty.
char32_t TakeCodePoint(std::string_view& text);

size_t CountCodePoints(std::string_view text);
// `count` code points from the `first` on: fewer where the text ends, and never half a character.
std::string_view CutCodePoints(std::string_view text, size_t first, size_t count = std::string_view::npos);

void AppendCodePoint(std::string& text, char32_t code);
std::u32string ToCodePoints(std::string_view text);
std::string ToUtf8(std::u32string_view codes);

// How the above reads characters beyond ASCII; takes at least one byte.
char32_t TakeLongCodePoint(std::string_view& text);

inline char32_t TakeCodePoint(std::string_view& text) {
  unsigned char first = text.front();
  if (first >= 0x80) return TakeLongCodePoint(text);
  text.remove_prefix(1);
  return first;
}
