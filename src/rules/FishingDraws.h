#pragma once
// The luck of a cast. Client and edge server draw the same from the seed in the player's room record.
#include <algorithm>
#include <numeric>
#include <vector>

#include "core/Random.h"
#include "rules/Bonuses.h"

constexpr int highestFishGrade = 5;

// What this player fishes with: by the level of the own fishing points. Null where nobody fishes.
const ResourceItem* RodOf(const Owner& owner);

inline int DrawFishGrade(const ResourceItem& rod, int seed) {
  std::vector<int> levels(size_t(rod.initGradeWeight.Count()));
  std::iota(levels.begin(), levels.end(), 1);
  auto weight = [&](int level) { return rod.initGradeWeight.Get(level); };
  return rod.initGrade.Get(Utility::PickWeight(levels, weight, [&] { return SeededRandom(seed).NextDouble(); }));
}

inline bool DrawHoldRaises(const ResourceItem& rod, int grade, int seed) {
  return SeededRandom(seed).NextDouble() < double(rod.upgradeProbPercent.Get(grade) / 100.0f);
}

// How often one fish may be held: each charm allows it once more.
inline int MostHolds(const Owner& owner, const ResourceItem& rod) {
  return rod.upgradeCount + int(BonusesOf(owner, Tag::BONUS_FISH_UPGRADE).size());
}
