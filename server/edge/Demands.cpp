#include "server/edge/Demands.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "data/GameData.h"
#include "data/ResourceMap.h"
#include "server/edge/EdgeUnit.h"

namespace {

std::string KeyOf(Hero hero) {
  constexpr const char* names[] = {"Plain", "Newcomers", "Wayfarers", "Settlers"};
  return std::string("MeantFor_") + names[size_t(hero)];
}

// Whose list names the map. That of the settlers has the tower, too, which begins much earlier.
Hero ListedFor(const ResourceMap& map) {
  for (Hero hero : {Hero::NEWCOMER, Hero::WAYFARER, Hero::SETTLED}) {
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

// What a plain player of the monster's level asks for has to be multiplied by this.
float TimesOn(const ResourceMap& map, const std::string& stat, int level) {
  const GameData& data = GameData::Get();
  const Hero hero = ListedFor(map);
  const float own = data.GetFloat("Map_" + std::to_string(map.id) + stat, 1);
  return hero == Hero::PLAIN ? own : own * At(data.GetFloatArray(KeyOf(hero) + stat), level);
}

}  // namespace

Hero MeantFor(const ResourceMap& map, int level) {
  constexpr int settled = 30;
  const Hero hero = ListedFor(map);
  return hero == Hero::SETTLED && level < settled ? Hero::WAYFARER : hero;
}

void Strengthen(EdgeUnit& monster, const ResourceMap& map) {
  if (!monster.IsMonster() || monster.nature.ownerID != 0) return;
  monster.stats[size_t(UnitStat::HP)] *= TimesOn(map, "_Health", monster.nature.level);
  monster.stats[size_t(UnitStat::ATTACK)] *= TimesOn(map, "_Attack", monster.nature.level);
  monster.TakeStats();
}
