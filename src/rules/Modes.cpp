#include "rules/Modes.h"

#include <cmath>

#include "core/DateManager.h"
#include "core/Random.h"
#include "data/GameData.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"

std::vector<std::vector<const ResourceMap*>> GetConquestMaps(DateTime now) {
  const auto seed = int32_t(uint32_t(GameData::Get().GetInt("RankConquerMapSeed", 0)) *
                            uint32_t(DateManager::GetYearWeekInteger(now)));
  std::vector<std::vector<const ResourceMap*>> grades;
  for (int count : GameData::Get().GetIntArray("RankConquerMapCount")) {
    std::vector<const ResourceMap*> candidates;
    for (const ResourceMap* map : ResourceManager::Get().GetMapsByType(MapType::RANK_CONQUER)) {
      bool isOfGrade = map->grade == int(grades.size()) + 1;
      if (map->visible && isOfGrade && map->ContainsTag(Tag::MAIN)) candidates.push_back(map);
    }
    grades.push_back(Utility::PickMultipleUsingSeed(candidates, size_t(std::max(count, 0)), seed));
  }
  return grades;
}

double GetEntryTime(const std::vector<int>& hours, int joinableUntil, double now) {
  constexpr double hour = 3600, day = 24 * hour;
  const double today = std::floor(now / day) * day;
  double first = today + 2 * day;
  for (double midnight : {today - day, today, today + day}) {
    for (int one : hours) {
      const double opens = midnight + one * hour;
      if (now < opens + joinableUntil) first = std::min(first, opens);
    }
  }
  return first;
}

float GetScoreProgress(const ResourceMap& map, int level, int score) {
  double total = 0, reached = score;
  for (int step = 1; step <= map.requiredScore.Count(); step++) {
    total += map.requiredScore.Get(step);
    if (step < level) reached += map.requiredScore.Get(step);
  }
  return std::clamp(float(Ratio(reached, total)), 0.0f, 1.0f);
}
