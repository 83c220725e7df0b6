#pragma once
#include <vector>

// What a unit of that level can do, by UnitStat.
std::vector<float> StatsOf(int level);

// One number for all of them, by which players and places are compared.
float PowerOf(const std::vector<float>& stats);
