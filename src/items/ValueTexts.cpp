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

std::string ColorStatAdd(std::string_view format, const ConditionValue<int>& values, int level, int additionalValue) {
  const int now = values.Get(level) + additionalValue, next = values.Get(level + 1) + additionalValue;
  if (now == next) return SFormat(format, now);
  return SFormat(format, now) + "<color=#A0FF3A>(</color><sprite index=0><color=#A0FF3A>" + SFormat(format, next) +
         ")</color>";
}
