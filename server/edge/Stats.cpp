#include "server/edge/Stats.h"

#include <algorithm>

#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "rules/WeaponGrowth.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/edge/EdgeRoom.h"

namespace {

constexpr struct {
  UnitStat stat;
  float first, eachLevel;
} growth[] = {
    {UnitStat::HP, 120, 30},
    {UnitStat::HP_REGEN, 2, 0.5f},
    {UnitStat::MP, 110, 8},
    {UnitStat::MP_REGEN, 7, 0.2f},
    {UnitStat::MOVE_SPEED, 5, 0},
    {UnitStat::ATTACK, 12, 3},
    {UnitStat::ATTACK_INTERVAL, 0.6f, 0},
    {UnitStat::DEFENSE, 4, 1},
    {UnitStat::CRITICAL_PERCENT, 5, 0},
    {UnitStat::CRITICAL_DAMAGE_PERCENT, 50, 0},
};

// The stats that others raise by percents
constexpr std::pair<UnitStat, UnitStat> percents[] = {
    {UnitStat::HP, UnitStat::HP_PERCENT},
    {UnitStat::HP_REGEN, UnitStat::HP_REGEN_PERCENT},
    {UnitStat::MP, UnitStat::MP_PERCENT},
    {UnitStat::MP_REGEN, UnitStat::MP_REGEN_PERCENT},
    {UnitStat::MOVE_SPEED, UnitStat::MOVE_SPEED_PERCENT},
    {UnitStat::ATTACK, UnitStat::ATTACK_PERCENT},
    {UnitStat::ATTACK, UnitStat::SUB_ATTACK_2_PERCENT},
    {UnitStat::ATTACK_INTERVAL, UnitStat::ATTACK_INTERVAL_PERCENT},
    {UnitStat::DEFENSE, UnitStat::DEFENSE_PERCENT},
};

std::vector<float> StatsAt(int level) {
  std::vector<float> stats;
  stats.resize(size_t(UnitStat::COUNT));
  for (auto& one : growth) stats[size_t(one.stat)] = one.first + one.eachLevel * float(level - 1);
  return stats;
}

network::GetStats::Result GetStats(EdgePlayer& me, const network::GetStats& request) {
  EdgeUnit* unit = me.Room().Find(request.unit_id());
  if (!unit) throw Refusal{StatusCode::NOT_FOUND_USER};
  const network::TItem* weapon = unit->player ? unit->player->FirstWeapon() : nullptr;
  network::GetStats::Result result;
  for (int i = 0; i < int(UnitStat::COUNT); i++)
    result.add_stats(request.raw() ? unit->stats[size_t(i)] : unit->Stat(UnitStat(i), weapon));
  return result;
}

const Handlers handlers{GetStats};

}  // namespace

std::vector<float> StatsOf(Account& account) {
  std::vector<float> stats = StatsAt(std::max(account.Player().public_().level(), 1));
  StatSource::Call(account, stats);
  return stats;
}

std::vector<float> StatsOf(const ResourceUnit* unit, int level, float speed) {
  std::vector<float> stats = StatsAt(level);
  stats[size_t(UnitStat::MOVE_SPEED)] = speed;
  if (unit) unit->addStats.ResetApply(stats, level, 1);
  return stats;
}

float TotalOf(const std::vector<float>& stats, UnitStat stat) {
  float total = stats[size_t(stat)];
  for (auto [raised, percent] : percents) {
    if (raised == stat) total = std::max(total * (1 + stats[size_t(percent)] / 100), 0.0f);
  }
  return total;
}

void AddWeapon(std::vector<float>& stats, const network::TItem* weapon) {
  const ResourceItem* known = weapon ? ResourceItem::Get(weapon->data_id()) : nullptr;
  if (!known) return;
  known->equipAddStats.ApplyMultiply(stats, std::max(weapon->level(), 1), 1, 1 + GetAwakenBonuses(*weapon).stats / 100);
}

float PowerOf(Account& account) {
  std::vector<float> stats = StatsOf(account);
  for (const network::TItem& weapon : account.Player().game().equip_items()) AddWeapon(stats, &weapon);
  return PowerOf(stats);
}

float PowerOf(const std::vector<float>& stats) {
  constexpr std::pair<UnitStat, float> weights[] = {
      {UnitStat::HP, 0.25f}, {UnitStat::ATTACK, 6}, {UnitStat::DEFENSE, 3}};
  float power = 0;
  for (auto [stat, weight] : weights) power += TotalOf(stats, stat) * weight;
  return power;
}
