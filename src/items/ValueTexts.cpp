#include "items/ValueTexts.h"

#include "core/Localization.h"
#include "core/NumberTexts.h"

using Utility::SFormat;

std::string ColorStatMul(std::string_view format, const ConditionValue<float>& values, int level, float mul,
                         int lastLevel) {
  if (mul <= 0) mul = 1;
  const float now = values.Get(level) * mul, next = values.Get(level < lastLevel ? level + 1 : level) * mul;
  return ChangeText(SFormat(format, now), SFormat(format, next));
}

std::string ShortRangeText(int64_t least, int64_t most) {
  constexpr int digits = 3;
  const std::string from = AmountText(least, digits), to = AmountText(most, digits);
  return from == to ? to : L("ShortRange_F", from, to);
}
