#include "server/edge/Demands.h"

#include <algorithm>
#include <string>

#include "data/GameData.h"
#include "data/ResourceMap.h"
#include "server/edge/EdgeUnit.h"

namespace {

// The lists and curves of the tunables, each in a file's one place: tables/GameData/field.xml
const char* CurveOf(const ResourceMap& map) {
  for (const char* hero : {"MeantFor_Wayfarers", "MeantFor_Settled"}) {
    if (std::ranges::count(GameData::Get().GetIntArray(hero), map.id) > 0) return hero;
  }
  return nullptr;
}

// A curve has a value for each ten levels.
float At(const std::vector<float>& curve, int level) {
  constexpr int step = 10;
  if (curve.empty()) return 1;
  const size_t from = std::min(size_t(std::max(level, 0) / step), curve.size() - 1), to = std::min(from + 1, curve.size() - 1);
  return std::lerp(curve[from], curve[to], float(level % step) / step);
}

}  // namespace

Hero MeantFor(const ResourceMap& map, int level) {
  constexpr int lastSteps = 30;  // before that a climb to them is for anybody on the way
  const char* curve = CurveOf(map);
  if (!curve) return Hero::PLAIN;
  return curve == std::string("MeantFor_Settled") && level >= lastSteps ? Hero::SETTLED : Hero::WAYFARER;
}

void Strengthen(EdgeUnit& monster, const ResourceMap& map) {
  const char* curve = monster.IsMonster() && monster.nature.ownerID == 0 ? CurveOf(map) : nullptr;
  if (!curve) return;
  const std::pair<UnitStat, const char*> stats[] = {{UnitStat::HP, "_Health"}, {UnitStat::ATTACK, "_Attack"}};
  for (auto [stat, key] : stats) {
    monster.stats[size_t(stat)] *= At(GameData::Get().GetFloatArray(std::string(curve) + key), monster.nature.level);
  }
  monster.TakeStats();
}
