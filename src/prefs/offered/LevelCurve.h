#pragma once
// Levels and total experience. `requiredEXP` has what leads from each level to the next, and 0 at the last one.
#include <cstdint>

#include "prefs/ConditionValue.h"

namespace Utility {

struct LevelEXP {
  int level;
  int64_t exp;  // within that level
};

inline LevelEXP GetLevelEXP(int64_t accumulatedEXP, const ConditionValue<int>& requiredEXP) {
  LevelEXP reached{1, accumulatedEXP};
  for (; reached.level < requiredEXP.GRADE_NUMBER; reached.level++) {
    int needed = requiredEXP.Get(reached.level);
    if (needed <= 0 || reached.exp < needed) break;
    reached.exp -= needed;
  }
  return reached;
}

// With which the level is reached.
inline int64_t GetBaseEXP(int level, const ConditionValue<int>& requiredEXP) {
  int64_t sum = 0;
  for (int passed = 1; passed < level && passed < requiredEXP.GRADE_NUMBER; passed++) sum += requiredEXP.Get(passed);
  return sum;
}

}  // namespace Utility
