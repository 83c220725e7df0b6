#include "server/edge/Stats.h"

#include <algorithm>

#include "core/Constants.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "net/messages/field.pb.h"
#include "net/messages/players.pb.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/RoomRun.h"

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

static std::vector<float> StatsAt(int level) {
  std::vector<float> stats;
  stats.resize(size_t(UnitStat::COUNT));
  for (auto& one : growth) stats[size_t(one.stat)] = one.first + one.eachLevel * float(level - 1);
  return stats;
}

// Realms have larger units, in which nothing here is counted. So a sheet there has as much in the realm's own stats as
// makes it say what the fight counts with.
static void AddRealmStats(std::vector<float>& sheet) {
  constexpr struct {
    UnitStat stat, ofRealm;
    float unit;
  } counted[] = {{UnitStat::HP, UnitStat::REALM_HP, UnitConstants::REALM_HP},
                 {UnitStat::HP_REGEN, UnitStat::REALM_HP_REGEN, UnitConstants::REALM_HP_REGEN},
                 {UnitStat::ATTACK, UnitStat::REALM_ATTACK, UnitConstants::REALM_ATTACK},
                 {UnitStat::CRITICAL_DAMAGE_PERCENT, UnitStat::REALM_CRITICAL_DAMAGE_PERCENT,
                  UnitConstants::REALM_CRITICAL_DAMAGE_PERCENT}};
  for (auto [stat, ofRealm, unit] : counted) sheet[size_t(ofRealm)] = TotalOf(sheet, stat) * (1 - 1 / unit);
}

static network::GetStats::Result GetStats(EdgePlayer& me, const network::GetStats& request) {
  EdgeUnit* unit = me.Room().Find(request.unit_id());
  if (!unit) throw Refusal{StatusCode::NOT_FOUND_USER};
  const network::TItem* weapon = unit->player ? unit->player->FirstWeapon() : nullptr;
  std::vector<float> sheet = request.raw() ? unit->stats : unit->Sheet(weapon);
  if (!request.raw() && MapOf(me.Room()).ContainsTag(Tag::REALM)) AddRealmStats(sheet);
  network::GetStats::Result result;
  result.mutable_stats()->Add(sheet.begin(), sheet.end());
  return result;
}

const Handlers handlers{GetStats};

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

float PowerOf(Account& account) {
  WeaponsInHand weapons;
  for (const network::TItem& weapon : account.Player().game().equip_items()) {
    if (ResourceItem::Get(weapon.data_id())) weapons.push_back(&weapon);
  }
  return PowerOf(StatsOf(account), weapons);
}
