#include "items/ValueTexts.h"
#include "core/NumberTexts.h"

using Utility::SFormat;

std::string ColorStatMul(std::string_view format, const ConditionValue<float>& values, int level, float mul,
                         int lastLevel) {
  if (mul <= 0) mul = 1;
  const float now = values.Get(level) * mul, next = values.Get(level < lastLevel ? level + 1 : level) * mul;
  return ChangeText(SFormat(format, now), SFormat(format, next));
}
