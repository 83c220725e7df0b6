#pragma once
// What client and servers alike know of the stats that players buy: their families, their locks, the grades of world
// stats. A record at level 1 has nothing bought, so screens show one less.
#include <functional>
#include <vector>

struct ResourceItem;

// The `group` of a stat. From WORLD on each is a group of world stats.
struct StatFamily {
  static constexpr int GOLD = 1, LEVEL_POINT = 2, ONI_GEM = 3, WORLD = 4;
};

using StatList = std::vector<const ResourceItem*>;

bool IsBoughtStat(const ResourceItem& row);

// How far one player is
struct StatStanding {
  int level = 0;                    // of the character
  std::function<int(int)> levelOf;  // of a stat; 0 without a record
  std::function<int(int)> stateOf;  // of an achievement

  bool IsAcquired(int statID) const { return levelOf(statID) > 1; }
  bool IsFinished(const ResourceItem& stat) const;

  bool HasEnoughParents(const ResourceItem& stat) const;  // for it to be listed or, as a world stat, raised
  StatList UnfinishedParents(const ResourceItem& stat) const;
  bool IsGated(const ResourceItem& stat) const;   // by its achievement
  bool IsLocked(const ResourceItem& stat) const;  // by any parent, the level or the gate; only until it is acquired

  bool CanReset(const ResourceItem& resetItem) const;  // something was bought, and nothing stands on it
};

// One ring of world stats. Of its main stats a player chooses one.
struct WorldGrade {
  WorldGrade() = default;
  WorldGrade(int group, int grade);

  StatList subStats, mainStats;
  const ResourceItem* resetItem = nullptr;

  const ResourceItem* Chosen(const StatStanding& standing) const;  // null before that
  bool HasEnoughSubStats(const ResourceItem& mainStat, const StatStanding& standing) const;
};

StatList GetWorldStats();  // the visible ones of all groups
