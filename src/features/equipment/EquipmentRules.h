#pragma once
// Wearing, mending, taking apart and handing down equipment, and the tamas in it.
#include <optional>

#include "shell/items/ItemOptions.h"
#include "shell/items/ItemRules.h"

// --- Wearing
const network::TUnitClothes& GetWornClothes();               // as the field knows them
const network::TItem* GetWornInSlotOf(const ResourceItem&);  // null when that place is empty
// Of power, by putting it on; 0 for what is worn, cannot be worn or is over. Unknown, and so 0, until the stats are
// there.
float GainOf(const network::TItem& piece);
std::optional<int> FindBetterGear();  // than what is worn, or for an empty place: in which slot of the bag the best is

// --- Mending
ItemList GetRepairMaterials();  // those that the player has had, in the order in which they came
struct Repair {
  ItemPtr piece;
  std::vector<std::pair<int, int>> materials;  // of each its data id and how many
  int durability = 0;                          // afterwards
};
std::vector<Repair> PlanRepairs();  // of all that is worn, the most worn first, as far as the materials go

// --- Taking apart
ENUM(DecomposeType, EQUIPMENT, TAMA)
using Yield = std::vector<std::pair<int, int64_t>>;  // data id and count, in the order in which they were first met
Yield GetDecomposeYield(const ItemList& items);
ItemList PickForDecomposition(DecomposeType type, int maxGrade);  // all that is not in use, locked or better
int GetHighestGrade(DecomposeType type);                          // of the tables
std::string GetDecomposeQuestion(const ItemList& items);

// --- Handing down: gear that can give its level and options to this one, the best first
ItemList GetInheritSources(const network::TItem& target);

// --- Tamas
const network::TItem* GetRegisteredTama(const network::TItem& equipment);  // null when there is none
ItemList GetTamaCandidates(const network::TItem& equipment, int grade);    // grade 0: of all

struct TamaLine {
  int level;
  float chance;  // that the next smelt raises this one, in percent
  std::string name, text;
};
// The main option, then the sub-options.
std::vector<TamaLine> GetTamaLines(const network::TItem& tama, bool withNextOption);
int FindSmeltedLine(const network::TItem& before, const network::TItem& after);
