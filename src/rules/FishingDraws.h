#pragma once
// The luck of a cast. Client and edge server draw the same from the seed in the player's room record.
#include <algorithm>

#include "core/Random.h"
#include "data/ResourceManager.h"
#include "rules/Owner.h"

constexpr int highestFishGrade = 5;

// What this player fishes with: by the level of the own fishing points. Null where nobody fishes.
const ResourceItem* RodOf(const Owner& owner);

inline int DrawFishGrade(const ResourceItem& rod, int seed) {
  const int levels = rod.initGradeWeight.Count();
  double total = 0;
  for (int level = 1; level <= levels; level++) total += rod.initGradeWeight.Get(level);
  float left = float(total) * SeededRandom(seed).NextFloat();
  for (int level = 1; level <= levels && float(total) > 0; level++) {
    if (left <= rod.initGradeWeight.Get(level)) return rod.initGrade.Get(level);
    left -= rod.initGradeWeight.Get(level);
  }
  return rod.initGrade.Get(0);
}

inline bool DrawHoldRaises(const ResourceItem& rod, int grade, int seed) {
  return SeededRandom(seed).NextDouble() < double(rod.upgradeProbPercent.Get(grade) / 100.0f);
}

// How often one fish may be held: each charm allows it once more.
inline int MostHolds(const Owner& owner, const ResourceItem& rod) {
  auto isOwned = [&](const ResourceItem* charm) { return AmountOf(owner, charm->id) > 0; };
  auto& charms = ResourceManager::Get().GetItemsByTag(Tag::BONUS_FISH_UPGRADE);
  return rod.upgradeCount + int(std::ranges::count_if(charms, isOwned));
}
