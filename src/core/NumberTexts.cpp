#include "core/NumberTexts.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "core/Localization.h"

namespace {

struct Unit {
  double size;
  const char* sign;
};
constexpr Unit latin[]{{1e3, "K"},  {1e6, "M"},  {1e9, "G"},  {1e12, "T"},
                       {1e15, "P"}, {1e18, "E"}, {1e21, "Z"}, {1e24, "Y"}};
constexpr Unit korean[]{{1e4, "만"}, {1e8, "억"}, {1e12, "조"}, {1e16, "경"}, {1e20, "해"}, {1e24, "자"}};

}  // namespace

std::string AmountText(double amount, int digits) {
  if (std::isnan(amount)) return "0";
  if (std::isinf(amount)) return amount < 0 ? "-∞" : "∞";
  const double size = std::abs(amount);
  const Unit* unit = nullptr;
  for (const Unit& one : IsKorean() ? std::span<const Unit>(korean) : latin) {
    if (size >= one.size) unit = &one;
  }
  if (size < std::pow(10, digits) || !unit) return Utility::ToMoneyNum(int64_t(amount));

  const auto tenths = uint64_t(size / (unit->size / 10));  // cut off: nobody has more than he has
  const bool hasRoom = tenths < std::pow(10, std::clamp(digits - 1, 2, 4));
  std::string text = (amount < 0 ? "-" : "") + Utility::ToMoneyNum(tenths / 10);
  if (hasRoom && tenths % 10 > 0) text += "." + std::to_string(tenths % 10);
  return text + unit->sign;
}

std::string CountText(int64_t count) { return "×" + AmountText(count); }

std::string ShareText(int64_t done, int64_t of, int digits) {
  return AmountText(done, digits) + "/" + AmountText(of, digits);
}

std::string RangeText(const std::string& least, const std::string& most) {
  return least == most ? most : L("Range_F", least, most);
}

std::string ChanceText(float percent) { return Utility::SFormat("{0:0.##}%", std::min(percent, 100.0f)); }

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
  return (number > 0 ? "+" : "") + FormatArgument(number).ToText("#,##0.##");
}

std::string Utility::ToStatString(UnitStat stat, float value) {
  std::string text = AttachSign(RoundDown(value * GlobalConstants::GetStatSign(stat), 2));
  return GlobalConstants::IsStatPercent(stat) ? text + "%" : text;
}

float GlobalConstants::GetDefensePercent(float defense) {
  return std::nearbyint(defense / (defense + 100) * 100 * 100) / 100;
}
