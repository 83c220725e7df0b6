#pragma once
// One formatter for all that players read, texts from the content server included:
//   "{0}" "{1:0.##}" "{0:#,##0}" "{0:0.#%}" "{0:00}" "{0:D2}" "{0:F1}" "{0:n0}" "{0:X2}" "{0:yyyy-MM-dd HH:mm}" "{{"
//   "}}"
// Decimals follow a ".", thousands a ",". Arguments are put in as they are, whatever braces or tags they hold.
#include <array>
#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "core/Clock.h"
#include "engine/base/Enum.h"

// A number, text, date or named enumeration value. Refers to texts, so it must not outlive them.
class FormatArgument {
 public:
  FormatArgument(std::integral auto number) {
    if constexpr (std::same_as<decltype(number), bool>) {
      value = number ? "True" : "False";
    } else if constexpr (std::signed_integral<decltype(number)>) {
      value = int64_t(number);
    } else {
      value = uint64_t(number);
    }
  }
  FormatArgument(float value) : value(value) {}
  FormatArgument(double value) : value(value) {}
  FormatArgument(std::string_view value) : value(value) {}
  FormatArgument(const std::string& value) : value(std::string_view(value)) {}
  FormatArgument(const char* value) : value(std::string_view(value)) {}
  FormatArgument(DateTime value) : value(value) {}
  FormatArgument(NamedEnum auto value) : value(NameOf(value)) {}

  std::string ToText(std::string_view format = {}) const;  // what "{0:format}" prints

 private:
  std::variant<std::string_view, int64_t, uint64_t, float, double, DateTime> value;
};
using FormatArguments = std::span<const FormatArgument>;

namespace Utility {

// Players never see a failure: placeholders that are malformed or have no argument stay as they are.
std::string SFormat(std::string_view format, FormatArguments arguments);
// Nothing when there are such placeholders.
std::optional<std::string> TryFormat(std::string_view format, FormatArguments arguments);

template <std::convertible_to<FormatArgument>... A>
std::string SFormat(std::string_view format, const A&... arguments) {
  return SFormat(format, FormatArguments(std::array<FormatArgument, sizeof...(A)>{arguments...}));
}

}  // namespace Utility
