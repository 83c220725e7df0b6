#pragma once
// What units can do, by UnitStat. Numbers grow so that a new player kills the first monsters with two or three throws,
// and so that the next map asks for what the last one gave.
#include <vector>

#include "core/UnitStat.h"
#include "rules/Power.h"

class Account;
struct ResourceUnit;

std::vector<float> StatsOf(Account& account);                                  // by level and by every StatSource
std::vector<float> StatsOf(const ResourceUnit* unit, int level, float speed);  // null: of no kind that is known

float PowerOf(Account& account);
