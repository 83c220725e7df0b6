#pragma once
// Numbers as players read them.
#include <concepts>
#include <cstdint>
#include <string>
#include <vector>

#include "core/Collections.h"
#include "core/Format.h"
#include "core/UnitStat.h"

namespace Utility {

// "62M 346K", in Korean "6234만 6000": the highest groups of digits with their units. A zero group isn't shown, but
// counts for `limit`. Fractions are cut off.
std::string ToUnitString(uint64_t magnitude, bool isNegative, int limit);
std::string ToUnitString(double value, int limit = 2);
std::string ToUnitString(std::integral auto value, int limit = 2) {
  return ToUnitString(value < 0 ? 0 - uint64_t(value) : uint64_t(value), value < 0, limit);
}
using BigInteger = unsigned __int128;  // holds every float
std::string ToUnitString(BigInteger value, int limit = 2);

// The groups of ToUnitString, the highest first. Unit 0 has no sign, 1 is K or 만, and so on.
struct UnitValue {
  int unit;
  uint64_t value;
  bool operator==(const UnitValue&) const = default;
};
std::vector<UnitValue> ToRawUnitValues(uint64_t value);
std::vector<UnitValue> ToRawUnitValues(BigInteger value);

std::string ToMoneyNum(std::integral auto value) { return FormatArgument(value).ToText("#,##0"); }
inline std::string ToComma(int value) { return ToMoneyNum(value); }
constexpr bool IsEven(int n) { return n % 2 == 0; }
std::string ToSignificantDigits(float value, int digits);

float RoundDown(float number, int decimalPlaces);      // -1.231 to two places is -1.24
std::string AttachSign(float number);                  // "+1.5", "-1.5", "0"
std::string ToStatString(UnitStat stat, float value);  // "+12.34", "-5%"

// The entry of a list with one value for each stat; 0 when the list is too short.
float GetStat(const auto& stats, UnitStat stat) { return GetSafe(stats, int(stat)); }

}  // namespace Utility
