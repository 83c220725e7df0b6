#pragma once
// A value of a table at a level, followed by that of the next level where it differs: "12.5 → 13".
#include <string>
#include <string_view>

#include "prefs/ConditionValue.h"

// Both values times `mul`, if that is above 0. At `lastLevel` nothing follows.
std::string ColorStatMul(std::string_view format, const ConditionValue<float>& values, int level, float mul,
                         int lastLevel);
