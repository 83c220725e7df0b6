#pragma once
// The book of titles, gear, pets and conquests, and the wiki: what is in them and how far the player is. Each entry
// stands for an achievement, whose reward is taken in the achievement book. Their links:
//   Popup_Collection[:PAGE]   Popup_CollectionStats:TAG   Popup_Wiki   Popup_WikiItem:TITLE_ID | :GEAR_ID[:GEAR_ID...]
//   Popup_Conquest_Collection_Monster:TITLE_ID   Popup_Conquest_Collection_Set
#include <algorithm>
#include <string>
#include <vector>

#include "core/UnitStat.h"
#include "data/ResourceManager.h"

using ItemRows = std::vector<const ResourceItem*>;

// Lists under keys that keep the order in which they first came.
template <class Key, class Row = ResourceItem>
struct Grouping : std::vector<std::pair<Key, std::vector<const Row*>>> {
  std::vector<const Row*>& Of(Key key) {
    auto found = std::ranges::find_if(*this, [&](auto& group) { return group.first == key; });
    return found == this->end() ? this->emplace_back(key, std::vector<const Row*>()).second : found->second;
  }
};

// --- Titles

struct TitleCollection {
  Grouping<const ResourceMap*> normal, world, dungeon;
  int got = 0, most = 0;
};
TitleCollection ClassifyTitles();

// The furthest ancestor of the title's achievement whose reward is not taken, else that itself; null without one.
const ResourceAchievement* CurrentStepOf(const ResourceItem& title);

struct StepProgress {
  int done = 0, needed = 1;
  float Share() const { return needed < 1 ? 1 : std::min(float(done) / float(needed), 1.0f); }
};
StepProgress ProgressOf(const ResourceAchievement* step);

// --- Gear

ItemRows WikiItemsOf(ItemType type);
Grouping<int> FamiliesOf(ItemType type);  // by their base items; forms listed before that are left out
bool IsCollected(const ResourceItem& gear);
bool HasWaitingReward(const ResourceItem& gear);
namespace EquipmentCollection {
bool HasNew();  // a reward for having got gear
}
int SubOptionsAt(const ResourceItem& gear, int level);

using StatValues = std::vector<std::pair<UnitStat, float>>;
StatValues MainOptionsAt(const ResourceItem& gear, int level);
StatValues RewardStatsOf(int achievementID);  // of all that it gives
StatValues BonusStatsOf(int achievementID);   // of what only adds to the player's stats

// --- Conquests

ItemRows ConquestRows(ItemType type);
bool Owns(int dataID);
int OwnedTitlesOf(const ResourceItem& set);
int PrefixOn(int titleID);  // 0: none
std::string EffectOfPrefix(int prefixID);

// --- Words

std::string StatName(UnitStat stat);
std::string PlainStatValue(UnitStat stat, float value);   // "12.34", "5%"
std::string SignedStatValue(UnitStat stat, float value);  // "+5%"; a shorter interval is a gain
