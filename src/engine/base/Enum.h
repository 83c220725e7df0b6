#pragma once
// Enumerations whose values have names: ENUM(Ease, Linear, InSine, OutBack = 7)
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class EnumTable {
 public:
  explicit EnumTable(std::string_view declaration);  // "A, B = 5, C": what stands between the braces

  std::string_view Name(long long value) const;                 // "" for an unknown value
  std::optional<long long> Value(std::string_view name) const;  // ignoring the case of A-Z
  const std::vector<std::pair<std::string_view, long long>>& All() const { return entries; }

 private:
  std::vector<std::pair<std::string_view, long long>> entries;
};

// At namespace scope. Plain numbers, negative ones and shifts (1 << 3) may stand behind "=".
#define ENUM(Name, ...)                         \
  enum class Name : int { __VA_ARGS__ };        \
  inline const EnumTable& TableOf(Name) {       \
    static const EnumTable table(#__VA_ARGS__); \
    return table;                               \
  }

template <class E>
concept NamedEnum = requires(E e) { TableOf(e); };

template <NamedEnum E>
std::string_view NameOf(E value) {
  return TableOf(E{}).Name(static_cast<long long>(value));
}
template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view name) {
  auto value = TableOf(E{}).Value(name);
  return value ? std::optional(E(*value)) : std::nullopt;
}
