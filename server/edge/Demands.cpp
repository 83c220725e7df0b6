#include "server/edge/Demands.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "data/GameData.h"
#include "data/ResourceMap.h"
#include "server/edge/EdgeUnit.h"

namespace {

std::string KeyOf(Hero hero) { return std::string("MeantFor_") + (hero == Hero::SETTLED ? "Settlers" : "Wayfarers"); }

// Whose list names the map. That of the settlers has the tower, too, which begins much earlier.
Hero ListedFor(const ResourceMap& map) {
  for (Hero hero : {Hero::WAYFARER, Hero::SETTLED}) {
    if (std::ranges::count(GameData::Get().GetIntArray(KeyOf(hero)), map.id) > 0) return hero;
  }
  return Hero::PLAIN;
}

// Between the values for each ten levels
float At(const std::vector<float>& curve, int level) {
  constexpr int step = 10;
  if (curve.empty()) return 1;
  const size_t last = curve.size() - 1, from = std::min(size_t(std::max(level, 0) / step), last);
  return std::lerp(curve[from], curve[std::min(from + 1, last)], float(level % step) / step);
}

}  // namespace

Hero MeantFor(const ResourceMap& map, int level) {
  constexpr int settled = 30;
  const Hero hero = ListedFor(map);
  return hero == Hero::SETTLED && level < settled ? Hero::WAYFARER : hero;
}

void Strengthen(EdgeUnit& monster, const ResourceMap& map) {
  const Hero hero = ListedFor(map);
  if (hero == Hero::PLAIN || !monster.IsMonster() || monster.nature.ownerID != 0) return;
  for (auto [stat, curve] : {std::pair(UnitStat::HP, "_Health"), std::pair(UnitStat::ATTACK, "_Attack")}) {
    monster.stats[size_t(stat)] *= At(GameData::Get().GetFloatArray(KeyOf(hero) + curve), monster.nature.level);
  }
  monster.TakeStats();
}
