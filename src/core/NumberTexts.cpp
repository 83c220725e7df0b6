/*
 * Turns numbers into texts for display. For amounts, Split cuts the number into groups by the
 * language's unit base, the highest first, and Join writes the first few of them with their signs.
 * Both ask for the language at each call. The other functions round floats and put a plus or a
 * percent sign on stats.
 */
#include "core/NumberTexts.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/Localization.h"

namespace {

struct Units {
  uint64_t base;
  int top, topOfLarge;  // the highest ones of 64 bits and beyond
  const char* signs[9];
};
constexpr Units latin{1000, 5, 8, {"", "K", "M", "G", "T", "P", "E", "Z", "Y"}};
constexpr Units korean{10000, 4, 6, {"", "만", "억", "조", "경", "해", "자"}};

const Units& CurrentUnits() { return IsKorean() ? korean : latin; }

// Holds until the next call: amounts are written in every frame, so the list is used again.
const std::vector<Utility::UnitValue>& Split(Utility::BigInteger rest, int top) {
  const uint64_t base = CurrentUnits().base;
  thread_local std::vector<Utility::UnitValue> groups;
  groups.clear();
  // Unit 0 is pushed even for 0, so the list is never empty and Join may read its first entry.
  // 62346000 with base 1000 gives 0, 346 and 62, which are then reversed.
  for (int unit = 0; unit == 0 || rest > 0; unit++) {
    // The top unit takes all that is left: 10^18 in 64 bits is "1000P". Even the largest float
    // leaves only about 3.4e14 for the top unit of large numbers, which fits into 64 bits.
    groups.push_back({unit, uint64_t(unit == top ? rest : rest % base)});
    rest = unit == top ? 0 : rest / base;
  }
  std::ranges::reverse(groups);
  return groups;
}

std::string Join(const std::vector<Utility::UnitValue>& groups, bool isNegative, int limit) {
  // The highest group is 0 only when the whole number is, so -0.5, cut to 0, gets no minus.
  if (groups[0].value == 0) return "0";
  std::string text = isNegative ? "-" : "";
  for (int i = 0; i < std::min(limit, int(groups.size())); i++) {
    if (groups[i].value == 0) continue;
    if (i > 0) text += ' ';
    text += std::to_string(groups[i].value) + CurrentUnits().signs[groups[i].unit];
  }
  return text;
}

}  // namespace

std::string Utility::ToUnitString(uint64_t magnitude, bool isNegative, int limit) {
  return Join(Split(magnitude, CurrentUnits().top), isNegative, limit);
}

std::string Utility::ToUnitString(double value, int limit) {
  if (std::isnan(value)) return "0";
  if (std::isinf(value)) return value < 0 ? "-∞" : "∞";
  // A double above the range of BigInteger could not be converted, so it is limited to the largest
  // float first.
  const double magnitude = std::min<double>(std::abs(value), std::numeric_limits<float>::max());
  if (magnitude <= 0x1p63) return ToUnitString(uint64_t(magnitude), value < 0, limit);
  return Join(Split(BigInteger(magnitude), CurrentUnits().topOfLarge), value < 0, limit);
}

std::string Utility::ToUnitString(BigInteger value, int limit) {
  return Join(Split(value, CurrentUnits().topOfLarge), false, limit);
}

std::vector<Utility::UnitValue> Utility::ToRawUnitValues(uint64_t value) { return Split(value, CurrentUnits().top); }
std::vector<Utility::UnitValue> Utility::ToRawUnitValues(BigInteger value) {
  return Split(value, CurrentUnits().topOfLarge);
}

std::string Utility::ToSignificantDigits(float value, int digits) {
  if (value == 0) return "0";
  // The power of ten above the value: 1234 has the scale 10000, so with two digits 0.1234 is
  // rounded to 0.12 and comes back as 1200.
  double scale = std::pow(10, std::floor(std::log10(std::abs(double(value)))) + 1);
  double precision = std::pow(10, std::clamp(digits, 0, 15));
  return FormatArgument(scale * (std::nearbyint(value / scale * precision) / precision)).ToText();
}

float Utility::RoundDown(float number, int decimalPlaces) {
  float scale = std::pow(10.0f, float(decimalPlaces));
  float scaled = number * scale, whole = std::round(scaled);
  // Near 29 the leeway is about 0.000009. Without it, a product a hair below 29 would be floored
  // to 28.
  bool isWhole = std::abs(scaled - whole) <= std::abs(scaled) * 3e-7f;  // but for the float's own error
  return (isWhole ? whole : std::floor(scaled)) / scale;
}

std::string Utility::AttachSign(float number) {
  return (number > 0 ? "+" : "") + FormatArgument(number).ToText("0.##");
}

std::string Utility::ToStatString(UnitStat stat, float value) {
  // The factor comes before the rounding, so "down" refers to the number shown: 1.231 with a
  // factor of -1 becomes -1.24.
  std::string text = AttachSign(RoundDown(value * GlobalConstants::GetStatSign(stat), 2));
  return GlobalConstants::IsStatPercent(stat) ? text + "%" : text;
}

float GlobalConstants::GetDefensePercent(float defense) {
  const double percent = defense / (defense + 100) * 100;
  return float(std::nearbyint(percent * 100) / 100);
}
