#pragma once
// Values as items show them.
#include <string>
#include <string_view>

#include "prefs/ConditionValue.h"

// A value of a table at a level, followed by that of the next level where it differs: "12.5(➡13)".
// Both times `mul`, if that is above 0.
std::string ColorStatMul(std::string_view format, const ConditionValue<float>& values, int level, float mul);
std::string ColorStatAdd(std::string_view format, const ConditionValue<int>& values, int level, int additionalValue);

std::string NextText(std::string_view next);  // "(➡13)"

// "8K ~ 11K"; the most alone where both read the same.
std::string RangeText(int64_t least, int64_t most, int limit = 1);
