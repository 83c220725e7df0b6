/*
 * Answers which stats can be bought, which are locked for a player, and how world stats are
 * grouped into grades. StatStanding reads levels and achievement states through two callbacks,
 * which must be set before its methods are called. WorldGrade gathers the rows of one group and
 * grade and asks a StatStanding about them; it points to rows that it does not own.
 */
#include "rules/StatGrowth.h"

#include <algorithm>

#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/AchIDs.h"

bool IsBoughtStat(const ResourceItem& row) {
  return row.type == ItemType::STAT && row.group >= StatFamily::GOLD && !row.ContainsTag(Tag::WEAPON_MASTER) &&
         !row.ContainsTag(Tag::STAT_RELIC);
}

bool StatStanding::IsFinished(const ResourceItem& stat) const { return levelOf(stat.id) >= stat.maxLevel; }

bool StatStanding::HasEnoughParents(const ResourceItem& stat) const {
  // A parent ID without a row never counts as finished here, while UnfinishedParents leaves it out
  // and so does not lock the stat for it.
  auto isFinished = [&](int id) { return ResourceItem::Get(id) && IsFinished(*ResourceItem::Get(id)); };
  // With three parents and a count of 2, two at their highest level are enough. IsLocked is
  // stricter and wants them all.
  return stat.parentStats.empty() || std::ranges::count_if(stat.parentStats, isFinished) >= stat.availableParentStatCnt;
}

StatList StatStanding::UnfinishedParents(const ResourceItem& stat) const {
  StatList parents;
  for (int id : stat.parentStats) {
    if (const ResourceItem* parent = ResourceItem::Get(id); parent && !IsFinished(*parent)) parents.push_back(parent);
  }
  return parents;
}

// After the tutorial only those who are in the training for beginners have to earn it.
bool StatStanding::IsGated(const ResourceItem& stat) const {
  using State = ResourceAchievement::State;
  // Without an achievement there is no gate, not even during the tutorial.
  if (stat.availableAchievementID < 1) return false;
  // States are compared by their order. In the training COMPLETED still gates; only a state after
  // it opens the stat.
  return stateOf(AchIDs::TUTORIAL_ENDED) < State::COMPLETED ||
         (stateOf(AchIDs::NEWBIE_TRAINING_FIRST) >= State::DOING &&
          stateOf(stat.availableAchievementID) <= State::COMPLETED);
}

bool StatStanding::IsLocked(const ResourceItem& stat) const {
  // What is acquired stays open, even if a parent, the level or the gate would lock it now.
  return !IsAcquired(stat.id) && (!UnfinishedParents(stat).empty() || level < stat.availableLevel || IsGated(stat));
}

bool StatStanding::CanReset(const ResourceItem& resetItem) const {
  auto isAcquired = [&](auto& entry) { return IsAcquired(entry.second); };
  // The condition stats are those that must not be acquired yet. Without target stats there is
  // nothing to reset, and the answer is no.
  return std::ranges::none_of(resetItem.conditionItemID.Entries(), isAcquired) &&
         std::ranges::any_of(resetItem.targetItemID.Entries(), isAcquired);
}

WorldGrade::WorldGrade(int group, int grade) {
  auto belongs = [&](const ResourceItem* row) { return row->group == group && row->grade == grade; };
  for (const ResourceItem* stat : GetWorldStats()) {
    if (belongs(stat)) (stat->ContainsTag(Tag::MAIN) ? mainStats : subStats).push_back(stat);
  }
  auto& resetItems = ResourceManager::Get().GetItemsByTag(Tag::UTILITY_RESET_WORLD_LEVEL_STATS);
  // Stays null when no reset item has this group and grade.
  if (auto found = std::ranges::find_if(resetItems, belongs); found != resetItems.end()) resetItem = *found;
}

const ResourceItem* WorldGrade::Chosen(const StatStanding& standing) const {
  auto found = std::ranges::find_if(mainStats, [&](auto* stat) { return standing.IsAcquired(stat->id); });
  return found == mainStats.end() ? nullptr : *found;
}

bool WorldGrade::HasEnoughSubStats(const ResourceItem& mainStat, const StatStanding& standing) const {
  // Any finished sub stats of the grade count here, not the parentStats of the main stat.
  return std::ranges::count_if(subStats, [&](auto* stat) { return standing.IsFinished(*stat); }) >=
         mainStat.availableParentStatCnt;
}

// With n stats, groups without gaps end before WORLD + n, so anything from there on is dropped.
// Five stats give 4 + 5 = 9: group 8 stays, group 50 goes. The bound is fixed before the first one
// is erased.
StatList GetWorldStats() {
  StatList stats;
  for (const ResourceItem* stat : ResourceManager::Get().GetItemsByType(ItemType::STAT)) {
    if (stat->visible && IsBoughtStat(*stat) && stat->group >= StatFamily::WORLD) stats.push_back(stat);
  }
  // Each group has a tab. They follow each other, so a far one is a slip.
  std::erase_if(stats, [end = StatFamily::WORLD + std::ssize(stats)](auto* stat) { return stat->group >= end; });
  return stats;
}
