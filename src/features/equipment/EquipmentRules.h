#pragma once
// Wearing, mending, taking apart and handing down equipment, and the tamas in it.

#include "rules/ItemAmounts.h"
#include "shell/items/ItemOptions.h"
#include "shell/items/ItemRules.h"

// --- Wearing
const network::TUnitClothes& GetWornClothes();               // as the field knows them
const network::TItem* GetWornInSlotOf(const ResourceItem&);  // null when that place is empty

// --- Mending
ItemList GetRepairMaterials();  // those that the player has had, in the order in which they came

// --- Taking apart
ENUM(DecomposeType, EQUIPMENT, TAMA)
ItemAmounts GetDecomposeYield(const ItemList& items);
ItemList PickForDecomposition(DecomposeType type, int maxGrade);  // all that is not in use, locked or better
int GetHighestGrade(DecomposeType type);                          // of what the tables show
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
std::vector<TamaLine> GetTamaLines(const network::TItem& tama, bool withNextOption = false);
int FindSmeltedLine(const network::TItem& before, const network::TItem& after);
