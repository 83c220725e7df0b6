/*
 * Turns a hit found locally into an attack report in the GameContainer, with sender, target, skill
 * and order; without a container the hit is dropped.
 */
#include "data/ResourceSkill.h"
#include "net/messages/units.pb.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
void MovableUnit::HandleAttackedLocal(const LocalHit& hit) {
  if (!GameContainer::Get()) return;
  network::UnitAttacked& report = GameContainer::Get()->AddUnitAttack();
  report.set_attacker_id(hit.sender.ID());
  report.set_target_id(ID());
  report.set_data_skill_id(hit.dataSkillID);
  report.set_order(hit.order);
}
