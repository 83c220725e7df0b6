#pragma once
// Values as items show them.
#include <string>
#include <string_view>

#include "prefs/ConditionValue.h"

// A value of a table at a level, followed by that of the next level where it differs: "12.5(➡13)".
// Both values times `mul`, if that is above 0. At `lastLevel` nothing follows.
std::string ColorStatMul(std::string_view format, const ConditionValue<float>& values, int level, float mul,
                         int lastLevel);

std::string NextText(std::string_view next);  // "(➡13)"

// "8K ~ 11K"; the most alone where both read the same.
std::string RangeText(int64_t least, int64_t most, int limit = 1);
