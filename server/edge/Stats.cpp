#include "server/edge/Stats.h"

#include "core/UnitStat.h"
#include "net/messages/units.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"

namespace {

constexpr struct {
  UnitStat stat;
  float first, eachLevel;
} growth[] = {
    {UnitStat::HP, 120, 30},
    {UnitStat::HP_REGEN, 2, 0.5f},
    {UnitStat::MP, 60, 8},
    {UnitStat::MP_REGEN, 2, 0.3f},
    {UnitStat::MOVE_SPEED, 5, 0},
    {UnitStat::ATTACK, 12, 3},
    {UnitStat::ATTACK_INTERVAL, 0.6f, 0},
    {UnitStat::DEFENSE, 4, 1},
    {UnitStat::CRITICAL_PERCENT, 5, 0},
    {UnitStat::CRITICAL_DAMAGE_PERCENT, 50, 0},
};

network::GetStats::Result GetStats(EdgePlayer& me, const network::GetStats& request) {
  EdgeUnit* unit = me.Room().Find(request.unit_id());
  if (!unit) throw Refusal{StatusCode::NOT_FOUND_USER};
  network::GetStats::Result result;
  result.mutable_stats()->Assign(unit->stats.begin(), unit->stats.end());
  return result;
}

const Handlers handlers{GetStats};

}  // namespace

std::vector<float> StatsOf(int level) {
  std::vector<float> stats;
  stats.resize(size_t(UnitStat::COUNT));
  for (auto& one : growth) stats[size_t(one.stat)] = one.first + one.eachLevel * float(level - 1);
  return stats;
}

float PowerOf(const std::vector<float>& stats) {
  constexpr std::pair<UnitStat, float> weights[] = {
      {UnitStat::HP, 0.25f}, {UnitStat::ATTACK, 6}, {UnitStat::DEFENSE, 3}};
  float power = 0;
  for (auto [stat, weight] : weights) power += stats[size_t(stat)] * weight;
  return power;
}
