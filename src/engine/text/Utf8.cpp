#include "engine/text/Utf8.h"

constexpr char32_t replacement = 0xFFFD;

static bool IsCodePoint(char32_t code) { return code < 0x110000 && (code < 0xD800 || code > 0xDFFF); }

char32_t TakeLongCodePoint(std::string_view& text) {
  unsigned char first = text.front();
  size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
  char32_t code = first & (0x7F >> length);
  bool valid = first >= 0xC2 && first < 0xF5 && text.size() >= length;
  for (size_t i = 1; valid && i < length; i++) {
    valid = (text[i] & 0xC0) == 0x80;
    code = code << 6 | (text[i] & 0x3F);
  }
  constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
  valid = valid && code >= smallest[length] && IsCodePoint(code);
  text.remove_prefix(valid ? length : 1);
  return valid ? code : replacement;
}

size_t CountCodePoints(std::string_view text) {
  size_t count = 0;
  for (; !text.empty(); count++) TakeCodePoint(text);
  return count;
}

std::string_view CutCodePoints(std::string_view text, size_t first, size_t count) {
  for (; first > 0 && !text.empty(); first--) TakeCodePoint(text);
  std::string_view rest = text;
  for (; count > 0 && !rest.empty(); count--) TakeCodePoint(rest);
  return text.substr(0, text.size() - rest.size());
}

void AppendCodePoint(std::string& text, char32_t code) {
  if (!IsCodePoint(code)) code = replacement;
  if (code < 0x80) {
    text += char(code);
  } else if (code < 0x800) {
    text += {char(0xC0 | code >> 6), char(0x80 | (code & 0x3F))};
  } else if (code < 0x10000) {
    text += {char(0xE0 | code >> 12), char(0x80 | (code >> 6 & 0x3F)), char(0x80 | (code & 0x3F))};
  } else {
    text += {char(0xF0 | code >> 18), char(0x80 | (code >> 12 & 0x3F)), char(0x80 | (code >> 6 & 0x3F)),
             char(0x80 | (code & 0x3F))};
  }
}

std::u32string ToCodePoints(std::string_view text) {
  std::u32string codes;
  codes.reserve(text.size());
  while (!text.empty()) codes += TakeCodePoint(text);
  return codes;
}

std::string ToUtf8(std::u32string_view codes) {
  std::string text;
  text.reserve(codes.size());
  for (char32_t code : codes) AppendCodePoint(text, code);
  return text;
}
