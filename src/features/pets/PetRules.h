#pragma once
// The player's pets: their order, their states, and their stats as screens show them.
#include <functional>
#include <string>
#include <vector>

#include "rules/PetNumbers.h"
#include "shell/items/ItemRules.h"

class Component;

// --- Order

using PetTest = std::function<bool(const network::TItem&)>;

// Those that are called out come first, the others by their keys, the largest first. All have a row in the tables.
ItemList GetOrderedPetList(const PetTest& predicate = {});
int32_t PetSortKey(int grade, int dataID, int level);

// --- One pet

ItemPtr FindPet(int64_t id);  // null unless the player has it and the tables know it
bool IsCombatPet(const network::TItem& pet);
bool IsDeadPet(const network::TItem& pet);
bool IsDispatched(int64_t petID);
int ShownCloseness(const network::TItem& pet);  // which runs down on a dispatch

// --- The four slots: two to support, then two to fight

ENUM(PetSlot, TAB_SUPPORT_A, TAB_SUPPORT_B, TAB_COMBAT_A, TAB_COMBAT_B)
struct PetSlots {
  using enum PetSlot;
  static constexpr int TAB_COUNT_BY_TYPE = 2, COUNT = 4;
};
inline bool Fights(PetSlot slot) { return slot >= PetSlots::TAB_COMBAT_A; }
int64_t PetInSlot(PetSlot slot);     // 0 for none
ItemList PetsForSlot(PetSlot slot);  // of its kind, without the one in the other slot of that kind

namespace Pets {
// Calls it out, or back when it `isSpawned`. A toast says why that cannot be now.
void Spawn(Component* asker, const network::TItem& pet, bool isSpawned, int slot,
           std::function<void()> successAction = {});
}  // namespace Pets
// Any other use, see PetUse. `done` hears that it has worked.
void UsePet(Component* asker, int64_t petID, int use, int param2 = 0, std::optional<int> param3 = {},
            std::function<void()> done = {});

// --- Stats

namespace Utility {
PetSheet GetMyPetStats(const network::TItem& pet);  // as it fights beside the player: see MyPlayer::UpdateStats
}

struct PetStatLine {
  std::string key, value;
  std::string title = {}, desc = {};  // what a tap explains, if anything
};
using PetStatLines = std::vector<PetStatLine>;

PetStatLines CombatStatLines(const network::TItem& pet);  // stats with the same name share a line
PetStatLines SupportStatLines(const network::TItem& pet);
PetStatLines SubOptionLines(const network::TItem& pet);

std::string PetStatName(UnitStat stat);
std::string GetStatStr(UnitStat stat, float value);  // "+1.25%", with the sign turned where less is better
