#pragma once
// Numbers as players read them: one function for each kind. Texts write an argument the same way: "{0:amount}",
// "{0:count}".
#include <concepts>
#include <cstdint>
#include <string>

#include "core/Collections.h"
#include "core/Format.h"
#include "core/UnitStat.h"

// "128,400", "2.5M", in Korean "252만": in full while `digits` are enough, else in units with at most one decimal.
std::string AmountText(double amount, int digits = 6);
std::string AmountText(std::integral auto amount, int digits = 6) { return AmountText(double(amount), digits); }
// "×20"
std::string CountText(int64_t count);
std::string ShareText(int64_t done, int64_t of, int digits = 6);  // "1,500/6,000"
// "4 to 6"; one alone when both read the same.
std::string RangeText(const std::string& least, const std::string& most);
std::string RangeText(std::integral auto least, std::integral auto most) {
  return RangeText(AmountText(least), AmountText(most));
}
// "12.5%": of what comes or doesn't
std::string ChanceText(float percent);
// "55 → 60", the second one green; one alone when both read the same.
std::string ChangeText(const std::string& now, const std::string& next);

namespace Utility {

// In full, as prices are.
std::string ToMoneyNum(std::integral auto value) { return FormatArgument(value).ToText("#,##0"); }
std::string ToSignificantDigits(float value, int digits);

float RoundDown(float number, int decimalPlaces);      // -1.231 to two places is -1.24
std::string AttachSign(float number);                  // "+1.5", "-1.5", "0"
std::string ToStatString(UnitStat stat, float value);  // "+12.34", "-5%"

// The entry of a list with one value for each stat; 0 when the list is too short.
float GetStat(const auto& stats, UnitStat stat) { return GetSafe(stats, int(stat)); }

}  // namespace Utility
