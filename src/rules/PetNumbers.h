#pragma once
// What client and servers alike work out for a pet: how strong it is, how far it grows, what a dispatch brings.
#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "core/UnitStat.h"
#include "net/messages/Names.h"
#include "rules/Verdict.h"

struct AddItem;
struct ResourceItem;
struct ResourceMap;
class Owner;

// `param1` of a UseCashItem for a pet
struct PetUse {
  static constexpr int WITHDRAW = 0, SPAWN = 1, LEAVE_DISPATCH = 2, JOIN_DISPATCH = 3, WEAPON = 4, SKILL = 5;
};

// --- Fighting

using PetSheet = std::array<float, size_t(UnitStat::COUNT)>;  // by UnitStat

// From its owner's raw stats, its genes and its level. Without an owner's stats only the last two count.
PetSheet PetSheetOf(const network::TItem& pet, std::span<const float> ownerStats);
int PetSkillOf(const network::TItem& pet);    // the one that it was given, else that of its unit; 0 for none
int CharmSkillOf(const network::TItem& pet);  // that its genes bring; 0 for none

// --- Growing

struct PetProgress {
  int level;
  int64_t exp;  // within that level
};
PetProgress GrownBy(const network::TItem& pet, int64_t exp);  // at most to its highest level; what is left is lost

std::vector<int> GrowthItemsOf(const ResourceItem& pet);  // data ids; the common one for a pet that names none
bool MayGrowOn(const network::TItem& pet, const network::TItem& spare);  // a lesser one of its family
int ExpOfMaterial(const network::TItem& material);                       // of one
bool Eats(const ResourceItem& pet, const ResourceItem& food);  // some take experience only from their own growth items
bool DoesGood(const ResourceItem& food, const network::TItem& pet);  // not all that it raises is at its highest

// --- What it is busy with

bool IsCalledOut(const Owner& owner, int64_t petID);
bool IsDispatched(const Owner& owner, int64_t petID);  // or waits in a slot for it
bool IsInDuelTeam(const Owner& owner, int64_t petID);
Verdict MayPartWith(const Owner& owner, int64_t petID);  // to be used up or released: not while it has anything to do

bool IsMeantFor(const ResourceItem& recipe, int petDataID);  // one that teaches a skill

std::vector<AddItem> ReleaseLinesOf(const network::TItem& pet);  // what it leaves behind

// --- Dispatches. A pet works as long as its closeness lasts: first on the conquest of the map, then for its rewards.

struct DispatchWork {
  int minutes = 0;                 // that it has worked
  int closeness = 0;               // that is left
  int64_t endsAt = 0;              // when that is used up
  float speed = 0;                 // units of work in a minute
  int toConquer = 0, surplus = 0;  // units
  bool isRewarding = false;
};

// `startedAt` is 0 before it has left. `remaining`: what the map's conquest still asks for.
DispatchWork WorkOf(const network::TItem& pet, const ResourceMap* map, uint32_t startedAt, double now, int remaining);
float RubiesOf(const ResourceItem& pet, const DispatchWork& work);
