#pragma once
// One number for all of a player's stats and weapons, by which players and places are compared. A weapon counts for
// what it deals in a fight that goes on, so that one of a lower grade can be the better one.
#include <vector>

#include "core/UnitStat.h"
#include "net/messages/Names.h"
#include "rules/WeaponUse.h"

struct ResourceBase;

float TotalOf(const std::vector<float>& stats, UnitStat stat);               // with the percents that belong to it
float AttackOf(const std::vector<float>& stats, const ResourceBase* means);  // its elements add theirs; null: none

// What a weapon adds to its own skill; null: nothing.
void AddWeapon(std::vector<float>& stats, const network::TItem* weapon);

using WeaponsInHand = std::vector<const network::TItem*>;
float PowerOf(const std::vector<float>& stats, const WeaponsInHand& weapons);
