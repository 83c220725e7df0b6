#pragma once
// How a weapon grows: levels, awakenings and option points. Screens and servers go by the same rules.
#include <cstdint>
#include <functional>
#include <vector>

#include "net/messages/Names.h"
#include "rules/Bill.h"
#include "rules/ItemAmounts.h"

class Owner;
struct ResourceItem;

constexpr int weaponSlotCount = 5, decomposeGrade = 6, awakenGrade = 7;

std::vector<const ResourceItem*> GetVisibleWeapons(int fromGrade, int toGrade);  // in the order of the table

// --- Levels

int GetLevelCap(const network::TItem& weapon, const ResourceItem& row);  // until its next awakening
int CopiesUpTo(int level, const ResourceItem& row);                      // that all levels below it have taken
Verdict MayRaiseWeapon(const Owner& owner, const network::TItem& weapon);
// Copies of one at its highest level become weapons of the next grade.
Verdict MayPromote(const Owner& owner, const network::TItem& weapon, int times = 1);

// --- Awakening

int CountAwakenings(const network::TItem& weapon);
int GetAwakenStage(const network::TItem& weapon);  // 1 before the first awakening; 0 without a record of them
bool IsUltimate(const network::TItem& weapon);
bool HasNextUltimateLevel(const network::TItem& weapon, const ResourceItem& row);

std::vector<const ResourceItem*> GetAwakenMaterials(const ResourceItem& row, int step);  // that it takes
ItemAmounts GetUsedMaterials(const network::TItem& weapon, int step);                    // that it has taken
int64_t GetAwakenEXP(const ItemAmounts& materials);

Verdict IsAwakeningOpen(const network::TItem& weapon, int step);  // one that is done may be done again
Bill AwakenBill(const ResourceItem& row, const ItemAmounts& materials);
// With what the player offers for it
Verdict MayAwaken(const Owner& owner, const network::TItem& weapon, int step, const ItemAmounts& materials);

// In percent
struct AwakenBonuses {
  float damage = 0, stats = 0, heal = 0, fixedDamage = 0;
  AwakenBonuses& Add(const ItemAmounts& materials);  // of one step
};
AwakenBonuses GetAwakenBonuses(const network::TItem& weapon);  // of all its steps

// What has gone into its awakenings and ultimate levels.
void AddAwakenReturns(ItemAmounts& returns, const network::TItem& weapon, const ResourceItem& row);
// What an item that takes back all weapons of the highest grade gives for them.
ItemAmounts GetResetReturns(const ResourceItem& utility, const std::function<const network::TItem&(int)>& recordOf);

// --- Option points

struct WeaponOptionLine {
  const char* key;  // of its title
  int index;        // for RaiseOption
  int level, max;   // the weapon does not have an option whose `max` is 0
  int cost;         // of the next level
  float value, nextValue;
};
std::vector<WeaponOptionLine> GetOptionLines(const network::TItemShurikenOption& option, const ResourceItem& row);
std::vector<WeaponOptionLine> GetOptionLines(const network::TItemUltimateShurikenOption& option,
                                             const ResourceItem& row);
void RaiseOption(network::TItemShurikenOption& option, const WeaponOptionLine& line);  // and take its cost
void RaiseOption(network::TItemUltimateShurikenOption& option, const WeaponOptionLine& line);

namespace Utility {

// Every number is present in the copy. The awakenings are left out, so it never takes the place of the original.
network::TItemShurikenOption Clone(const network::TItemShurikenOption& option);
network::TItemUltimateShurikenOption Clone(const network::TItemUltimateShurikenOption& option);

// The unspent points and the levels of all options.
int GetOptionPointSum(const network::TItemShurikenOption& option);
int GetOptionPointSum(const network::TItemUltimateShurikenOption& option);
// The unspent points and what those levels have cost.
int GetOptionPointCostSum(const network::TItemUltimateShurikenOption& option, const ResourceItem& row);

// The awakenings and the ultimate level stay.
void ClearOptionPoint(network::TItemShurikenOption& option);
void ClearOptionPoint(network::TItemUltimateShurikenOption& option);

}  // namespace Utility
