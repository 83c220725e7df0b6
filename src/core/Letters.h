#pragma once
// Small and capital letters. Only A to Z change.
#include <string>

namespace Utility {

constexpr char ToLowerFast(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }
constexpr char ToUpperFast(char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; }

inline std::string ToLowerFast(std::string text) {
  for (char& c : text) c = ToLowerFast(c);
  return text;
}
inline std::string ToUpperFast(std::string text) {
  for (char& c : text) c = ToUpperFast(c);
  return text;
}

// The first letter becomes a capital one; the others stay, or become small.
inline std::string ToTitleCase(std::string text) {
  if (!text.empty()) text[0] = ToUpperFast(text[0]);
  return text;
}
inline std::string ToCamelCase(std::string text) { return ToTitleCase(ToLowerFast(std::move(text))); }
inline std::string FirstLetterToUpper(std::string text) { return ToCamelCase(std::move(text)); }

inline std::string ToLowerAlphanumeric(std::string text) { return ToLowerFast(std::move(text)); }  // of a name in data

}  // namespace Utility
