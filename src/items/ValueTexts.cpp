#include "items/ValueTexts.h"

#include "core/Format.h"

using Utility::SFormat;

std::string ColorStatMul(std::string_view format, const ConditionValue<float>& values, int level, float mul) {
  if (mul <= 0) mul = 1;
  const float now = values.Get(level) * mul, next = values.Get(level + 1) * mul;
  if (now == next) return SFormat(format, now);
  return SFormat(format, now) + "<color=#A0FF3A>(<sprite=\"emoji_arrow\" index=0>" + SFormat(format, next) +
         ")</color>";
}
