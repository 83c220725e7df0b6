#include "server/edge/Weapons.h"

#include "data/ResourceSkill.h"
#include "rules/WeaponGrowth.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Stats.h"
#include "server/model/Items.h"

using network::TItem;

namespace {

bool IsUltimateSkill(const ResourceSkill& skill) {
  const ResourceItem* item = ResourceItem::Get(skill.defaultItemID);
  return item && item->type != ItemType::WEAPON;
}

bool Charges(const TItem& weapon, const ResourceSkill& skill) {
  constexpr Tag elements[] = {Tag::ELEMENT_FIRE, Tag::ELEMENT_WATER, Tag::ELEMENT_WIND, Tag::ELEMENT_ELECTRIC,
                              Tag::ELEMENT_EARTH};
  auto isShared = [&](Tag element) {
    return skill.ContainsTag(element) && RowOf(weapon.data_id()).ContainsTag(element);
  };
  return IsUltimateSkill(skill) && IsUltimate(weapon) && std::ranges::any_of(elements, isShared);
}

bool IsCriticalSkill(const ResourceSkill& skill, const ResourceItem& weapon) {
  const ResourceSkill* usual = ResourceSkill::Get(weapon.defaultSkillID);
  return usual && std::ranges::count(usual->ultimateReplaceUseSkills, skill.id, &UseSkill::id) > 0;
}

// The weapons that the client names count as the account has them.
network::GetWeaponPower::Result GetWeaponPower(EdgePlayer& player, const network::GetWeaponPower& request) {
  auto powerWith = [&](const Gifts& named) {
    if (named.size() > weaponSlotCount) throw Refusal{StatusCode::BAD_REQUEST};
    std::vector<float> stats = StatsOf(player.Me());
    for (const TItem& one : named) {
      const TItem* owned = player.Me().FindItemByDataID(one.data_id());
      AddWeapon(stats, owned ? owned : &one);
    }
    return PowerOf(stats);
  };
  network::GetWeaponPower::Result result;
  result.set_old_power(powerWith(request.old_weapons()));
  result.set_new_power(powerWith(request.new_weapons()));
  return result;
}

const Handlers handlers{GetWeaponPower};

}  // namespace

const TItem* WeaponOf(const EdgeUnit& attacker, const ResourceSkill* skill) {
  if (!attacker.player || !skill) return nullptr;
  for (const TItem& weapon : attacker.player->Me().Player().game().equip_items()) {
    if (weapon.id() > 0 && (weapon.data_id() == skill->defaultItemID || Charges(weapon, *skill))) return &weapon;
  }
  return nullptr;
}

WeaponForce ForceOf(const TItem* weapon, const ResourceSkill* skill) {
  const ResourceItem* row = weapon && skill ? ResourceItem::Get(weapon->data_id()) : nullptr;
  if (!row) return {};
  const AwakenBonuses bonuses = GetAwakenBonuses(*weapon);
  const int piercing = weapon->option().shuriken_option().penetration_cnt();
  const float ignored =
      bonuses.fixedDamage + (piercing > 0 ? row->shurikenOptionPenetrationIgnoreDefenseDelta.Get(piercing) : 0);
  WeaponForce force{1 + bonuses.damage / 100, std::max(1 - ignored / 100, 0.0f), bonuses.heal / 100};
  if (!row->ultimateShurikenOption) return force;
  auto& levels = weapon->option().ultimate_shuriken_option();
  auto& table = *row->ultimateShurikenOption;
  auto raise = [&](auto& option, int level) { force.damage *= 1 + (level > 0 ? option.value.Get(level) / 100 : 0); };
  if (IsUltimateSkill(*skill)) {
    raise(table.ultimateSkillDamage, levels.ultimate_skill_damage());
  } else {
    raise(table.damage, levels.damage());
    if (IsCriticalSkill(*skill, *row))
      raise(table.ultimateCriticalSkillDamage, levels.ultimate_critical_skill_damage());
  }
  return force;
}
