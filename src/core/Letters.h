#pragma once
// Small and capital letters
#include <string>
#include <string_view>

namespace Utility {

// Only A to Z change.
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

// Of any language. The first letter becomes a capital one, and the others stay, or become small.
std::string ToTitleCase(std::string_view text);
std::string ToCamelCase(std::string_view text);
inline std::string FirstLetterToUpper(std::string_view text) { return ToCamelCase(text); }

inline std::string ToLowerAlphanumeric(std::string text) { return ToLowerFast(std::move(text)); }  // of a name in data

}  // namespace Utility
