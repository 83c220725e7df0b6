#include "items/ValueTexts.h"
#include "core/NumberTexts.h"

using Utility::SFormat;

std::string ColorStatMul(std::string_view format, const ConditionValue<float>& values, int level, float mul) {
  if (mul <= 0) mul = 1;
  const float now = values.Get(level) * mul, next = values.Get(level + 1) * mul;
  return ChangeText(SFormat(format, now), SFormat(format, next));
}
