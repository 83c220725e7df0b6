#include "core/NumberTexts.h"

#include <algorithm>
#include <cmath>

#include "core/Localization.h"

namespace {

struct Units {
  double base;
  const char* signs[9];
};
constexpr Units latin{1000, {"", "K", "M", "G", "T", "P", "E", "Z", "Y"}};
constexpr Units korean{10000, {"", "만", "억", "조", "경", "해", "자"}};

}  // namespace

std::string AmountText(double amount, int digits) {
  if (std::isnan(amount)) return "0";
  if (std::isinf(amount)) return amount < 0 ? "-∞" : "∞";
  const auto& [base, signs] = IsKorean() ? korean : latin;
  double size = std::abs(amount), unit = 1;
  const char* const* sign = signs;
  for (; size >= unit * base && sign + 1 != std::end(signs) && sign[1]; sign++) unit *= base;
  if (size < std::pow(10, digits) || unit == 1) return Utility::ToMoneyNum(int64_t(amount));

  const auto tenths = uint64_t(size / (unit / 10));  // cut off: nobody has more than he has
  const bool hasRoom = tenths < std::pow(10, std::clamp(digits - 1, 2, 4));
  std::string text = (amount < 0 ? "-" : "") + Utility::ToMoneyNum(tenths / 10);
  if (hasRoom && tenths % 10 > 0) text += "." + std::to_string(tenths % 10);
  return text + *sign;
}

std::string CountText(int64_t count) { return "×" + AmountText(count); }

std::string ShareText(int64_t done, int64_t of, int digits) {
  return AmountText(done, digits) + "/" + AmountText(of, digits);
}

std::string RangeText(const std::string& least, const std::string& most) {
  return least == most ? most : L("Range_F", least, most);
}

std::string ChangeText(const std::string& now, const std::string& next) {
  return now == next ? now : now + " <sprite name=\"play-button:amber\"> <color=gain>" + next + "</color>";
}

std::string Utility::ToSignificantDigits(float value, int digits) {
  if (value == 0) return "0";
  double scale = std::pow(10, std::floor(std::log10(std::abs(double(value)))) + 1);
  double precision = std::pow(10, std::clamp(digits, 0, 15));
  return FormatArgument(scale * (std::nearbyint(value / scale * precision) / precision)).ToText();
}

float Utility::RoundDown(float number, int decimalPlaces) {
  float scale = std::pow(10.0f, float(decimalPlaces));
  float scaled = number * scale, whole = std::round(scaled);
  bool isWhole = std::abs(scaled - whole) <= std::abs(scaled) * 3e-7f;  // but for the float's own error
  return (isWhole ? whole : std::floor(scaled)) / scale;
}

std::string Utility::AttachSign(float number) {
  return (number > 0 ? "+" : "") + FormatArgument(number).ToText("0.##");
}

std::string Utility::ToStatString(UnitStat stat, float value) {
  std::string text = AttachSign(RoundDown(value * GlobalConstants::GetStatSign(stat), 2));
  return GlobalConstants::IsStatPercent(stat) ? text + "%" : text;
}

float GlobalConstants::GetDefensePercent(float defense) {
  return std::nearbyint(defense / (defense + 100) * 100 * 100) / 100;
}
