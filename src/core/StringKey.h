#pragma once
#include <cstdint>
#include <functional>
#include <string_view>

#include "core/Localization.h"

// The name of an XML element or attribute as a number, the same whatever the case of A-Z. Names that stand in the code
// are turned into theirs by the compiler.
class StringKey {
 public:
  template <size_t N>
  consteval StringKey(const char (&name)[N]) {
    Append({name, N - 1});
  }
  static constexpr StringKey GetStringKey(std::string_view name) { return StringKey() + name; }

  // The key of the name with this at its end.
  constexpr StringKey operator+(std::string_view end) const {
    StringKey longer = *this;
    longer.Append(end);
    return longer;
  }
  // The key of the name's variant for the player's language: "Name_English".
  StringKey GetLocalizedStringKey() const { return *this + "_" + GetLanguage(); }

  constexpr bool operator==(const StringKey&) const = default;

 private:
  friend std::hash<StringKey>;

  constexpr StringKey() = default;

  constexpr void Append(std::string_view text) {
    for (char c : text) {
      hash ^= uint8_t(c >= 'A' && c <= 'Z' ? c + 32 : c);
      hash *= 0x100000001b3;
    }
  }

  uint64_t hash = 0xcbf29ce484222325;  // FNV-1a
};

template <>
struct std::hash<StringKey> {
  size_t operator()(StringKey key) const { return size_t(key.hash); }
};
