// Clients report the hits that their own player makes and takes. Here is what becomes of them.
#include <algorithm>

#include "core/ItemIDs.h"
#include "core/Random.h"
#include "data/ResourceUnit.h"
#include "net/messages/units.pb.h"
#include "net/rules/Units.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"

using Utility::RandomRange;

namespace {

constexpr double showHit = 0.3, returnAfter = 10;  // seconds

void Reward(EdgeRoom& room, EdgePlayer& player, const network::TUnit& dead) {
  const ResourceUnit* known = ResourceUnit::Get(dead.data_id());
  player.Me().Add(ItemIDs::EXP, known ? known->rewardEXP : 10 * dead.level());
  player.Me().Add(ItemIDs::COIN, known ? known->bounty : 5 * dead.level());
  room.Refresh(player);
}

void Die(EdgeRoom& room, EdgeUnit& unit) {
  unit.record->set_dead(true);
  unit.velocity = {};
  room.UpdateUnit(unit);
  if (unit.player) return;
  room.After(showHit, [&room, id = unit.ID(), nature = unit.nature] {
    if (EdgeUnit* dead = room.Find(id)) room.Remove(*dead);
    room.After(returnAfter, [&room, nature] { room.Add(nature, nature.home); });
  });
}

void Hit(EdgeRoom& room, EdgeUnit& attacker, EdgeUnit& target, const network::UnitAttacked& report) {
  bool isCritical = RandomRange(0.0f, 100.0f) < attacker.Stat(UnitStat::CRITICAL_PERCENT);
  float force = attacker.Stat(UnitStat::ATTACK) * RandomRange(0.9f, 1.1f);
  if (isCritical) force *= 1 + attacker.Stat(UnitStat::CRITICAL_DAMAGE_PERCENT) / 100;
  force *= 1 - GlobalConstants::GetDefensePercent(target.Stat(UnitStat::DEFENSE)) / 100;
  int64_t damage = std::max(int64_t(force), int64_t(1));
  target.record->set_hp(std::max(target.record->hp() - damage, int64_t(0)));

  auto& result = *room.News().add_unit_attacks();
  result.set_attacker_id(attacker.ID());
  result.set_target_id(target.ID());
  result.set_data_skill_id(report.data_skill_id());
  result.set_damage(damage);
  result.set_critical(isCritical);
  result.set_hp(target.record->hp());
  result.set_extra_hp(target.record->extra_hp());
  result.set_shield(target.record->shield());
  if (target.record->hp() > 0) return;
  Die(room, target);
  if (attacker.player) Reward(room, *attacker.player, *target.record);
}

void TakeBatch(EdgePlayer& me, const network::PackedUnitPackets& batch) {
  EdgeRoom& room = me.Room();
  for (network::UnitShotSkill use : batch.unit_shot_skills()) {
    use.set_unit_id(me.Unit().ID());
    room.Tell(use, &me);
  }
  for (const network::UnitAttacked& report : batch.unit_attacks()) {
    EdgeUnit *attacker = room.Find(report.attacker_id()), *target = room.Find(report.target_id());
    if (!attacker || !target || (attacker != &me.Unit() && target != &me.Unit())) continue;
    bool isFight = !attacker->record->dead() && !target->record->dead();
    if (isFight && !AreAllies(*attacker->record, *target->record)) Hit(room, *attacker, *target, report);
  }
}

network::RespawnNow::Result Respawn(EdgePlayer& me, const network::RespawnNow& request) {
  EdgeUnit& unit = me.Unit();
  if (!unit.record->dead()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  if (request.use_ticket())
    me.Me().Take(ItemIDs::TICKET_REVIVE, 1);
  else
    unit.position = me.Room().place.entrance;
  unit.record->set_dead(false);
  unit.Heal();
  me.Room().UpdateUnit(unit, true);
  return {};
}

// A potion that was paid for on the world server.
void UsePotion(EdgePlayer& me, const network::UseEdgeCashItem& request) {
  constexpr int part = 3;  // of all health and mana
  auto proof = me.Me().used.extract(request.data_id());
  network::TUnit& record = *me.Unit().record;
  if (proof.empty() || proof.mapped() != request.hash() || record.dead()) return;
  record.set_hp(std::min(record.hp() + record.max_hp() / part, record.max_hp()));
  record.set_mp(std::min(record.mp() + record.max_mp() / part, record.max_mp()));
  *me.Room().News().add_unit_part_updates()->mutable_unit() = me.Unit().Vitals();
}

const Handlers handlers{TakeBatch, Respawn, UsePotion};

}  // namespace
