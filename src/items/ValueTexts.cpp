/*
 * Builds the texts for values that change with level and for ranges, leaving out the second value
 * where it would add nothing. The two ColorStat functions decide that by comparing numbers,
 * RangeText by comparing finished texts.
 */
#include "items/ValueTexts.h"

#include "core/NumberTexts.h"

using Utility::SFormat;

std::string ColorStatMul(std::string_view format, const ConditionValue<float>& values, int level, float mul) {
  if (mul <= 0) mul = 1;
  const float now = values.Get(level) * mul, next = values.Get(level + 1) * mul;
  const std::string text = SFormat(format, now);
  return now == next ? text : text + NextText(SFormat(format, next));
}

std::string ColorStatAdd(std::string_view format, const ConditionValue<int>& values, int level, int additionalValue) {
  // Widened before adding, so that a large bonus cannot overflow an int.
  const int64_t now = int64_t(values.Get(level)) + additionalValue,
                next = int64_t(values.Get(level + 1)) + additionalValue;
  const std::string text = SFormat(format, now);
  return now == next ? text
                     : text + SFormat("<color=#A0FF3A>(</color><sprite index=0><color=#A0FF3A>{0})</color>",
                                      SFormat(format, next));
}

std::string NextText(std::string_view next) {
  return SFormat("<color=#A0FF3A>(<sprite=\"emoji_arrow\" index=0>{0})</color>", next);
}

std::string RangeText(int64_t least, int64_t most, int limit) {
  const std::string from = Utility::ToUnitString(least, limit), to = Utility::ToUnitString(most, limit);
  // Different amounts can shorten to the same text. The one value shown is then formatted again
  // without `limit`.
  return from == to ? Utility::ToUnitString(most) : from + " ~ " + to;
}
