#pragma once
// Numbers and names out of texts from game data, settings and servers. A "." stands before decimals everywhere.
#include <algorithm>
#include <charconv>
#include <concepts>
#include <optional>
#include <ranges>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/Enum.h"

namespace Utility {

std::string_view Trim(std::string_view text);

// A number, with a sign and white space around it if it likes; nothing for any other text.
template <class T>
  requires std::integral<T> || std::floating_point<T>
std::optional<T> TryParse(std::string_view text) {
  text = Trim(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  bool isWhole = error == std::errc() && end == text.data() + text.size();
  return isWhole ? std::optional(value) : std::nullopt;
}

// Throws where TryParse gives nothing.
template <class T>
T Parse(std::string_view text) {
  if (auto value = TryParse<T>(text)) return *value;
  throw std::invalid_argument("\"" + std::string(text) + "\" is not a number");
}

// The value of exactly this name, of several ("A, B") together, or of this number.
template <NamedEnum E>
E ParseEnum(std::string_view text, E otherwise = {}) {
  if (auto number = TryParse<int>(text)) return E(*number);
  int sum = 0;
  for (auto part : text | std::views::split(',')) {
    const std::string_view wanted = Trim({part.begin(), part.end()});
    auto& all = TableOf(E()).All();
    auto found = std::ranges::find_if(all, [&](auto& one) { return one.first == wanted; });
    if (found == all.end()) return otherwise;
    sum |= int(found->second);
  }
  return text.empty() ? otherwise : E(sum);
}

// "1.2.3" is 1002003. Throws for a part that is no number.
int GetVersionInt(std::string_view version);

// The screen of a link: "Popup_Shop" of "Popup_Shop:3:1".
inline std::string_view WithoutToken(std::string_view link) { return link.substr(0, link.find(':')); }
inline bool ComparePopupName(std::optional<std::string_view> a, std::optional<std::string_view> b) {
  return a.has_value() == b.has_value() && WithoutToken(a.value_or("")) == WithoutToken(b.value_or(""));
}

// Texts in data files write a line break as a backslash and an n.
std::string WithLineBreaks(std::string_view text);

}  // namespace Utility
