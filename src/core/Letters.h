#pragma once
// Small and capital letters. The fast ones change only A to Z.
// Nothing in the game calls FirstLetterToUpper yet.
#include <string>
#include <string_view>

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

inline std::string ToLowerAlphanumeric(std::string text) { return ToLowerFast(std::move(text)); }

// The first letter becomes a capital one, of whatever alphabet; the others stay, or become small.
std::string ToTitleCase(std::string_view text);
std::string ToCamelCase(std::string_view text);
inline std::string FirstLetterToUpper(std::string_view text) { return ToCamelCase(text); }

}  // namespace Utility
