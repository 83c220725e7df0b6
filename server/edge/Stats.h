#pragma once
// What units can do, by UnitStat. Numbers grow so that a new player kills the first monsters with two or three throws,
// and so that the next map asks for what the last one gave.
#include <vector>

#include "core/UnitStat.h"

class Account;
struct ResourceUnit;
namespace network {
class TItem;
}  // namespace network

std::vector<float> StatsOf(Account& account);                                  // by level and by every StatSource
std::vector<float> StatsOf(const ResourceUnit* unit, int level, float speed);  // null: of no kind that is known
float TotalOf(const std::vector<float>& stats, UnitStat stat);                 // with the percents that belong to it

// What a weapon adds to its own skill; null: nothing.
void AddWeapon(std::vector<float>& stats, const network::TItem* weapon);

// One number for all of a player's stats and weapons, by which players and places are compared.
float PowerOf(Account& account);
float PowerOf(const std::vector<float>& stats);
