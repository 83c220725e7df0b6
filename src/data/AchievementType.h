#pragma once
// The types and states of achievements. Who only passes achievements on needs no more than this and
// `struct ResourceAchievement;`.
#include "engine/base/Enum.h"

ENUM(AchievementType, SYSTEM, EVENT, GUIDE, GUIDE2, NORMAL, DAILY, DAILY2, DAILY_HIDDEN, WEEKLY, RAROREV_PASS,
     EVENT_PASS, MISSION_DAILY, MISSION_EVENT, MISSION_PROMOTE, MISSION_SUB, SEASON, UNKNOWN)

struct AchievementState {
  static constexpr int READY = -2, DISABLED = -1, DOING = 0, FAILED = 99, COMPLETED = 100, GOT_REWARD = 101;
};
