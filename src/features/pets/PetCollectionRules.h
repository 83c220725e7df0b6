#pragma once
// The collection of pets: who belongs to it, and what owning them gives.
#include <map>
#include <string>
#include <vector>

#include "data/ResourceAchievement.h"
#include "features/pets/PetRules.h"

std::map<int, std::vector<const ResourceItem*>> CollectablePetsByGrade();  // each list by id
// The player's one of the highest level; else a record with the id 0, which stands for the kind.
ItemPtr BestPetOf(const ResourceItem& kind);
namespace PetCollection {
bool HasNew();  // a reward for having got a pet
}

// --- Goals; null when there is none

const ResourceAchievement* GoalOfGetting(const ResourceItem& pet);
const ResourceAchievement* GoalOfMastering(const ResourceItem& pet);

// --- Bonuses

using PetBonuses = std::map<UnitStat, float>;
PetBonuses BonusesOf(const ResourceAchievement* goal);
std::string DescribeUnlockedBonuses();
std::string DescribeGradeBonuses(int grade);  // a step for so many pets of that grade
