#pragma once
#include <vector>

// What a unit of that level can do, by UnitStat.
std::vector<float> StatsOf(int level);
