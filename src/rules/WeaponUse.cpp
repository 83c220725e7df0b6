#include "rules/WeaponUse.h"

#include <algorithm>

#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "net/messages/items.pb.h"
#include "rules/Shots.h"
#include "rules/WeaponGrowth.h"

using network::TItem;

namespace {

bool IsCriticalSkill(const ResourceSkill& skill, const ResourceItem& weapon) {
  const ResourceSkill* usual = ResourceSkill::Get(weapon.defaultSkillID);
  return usual && std::ranges::count(usual->ultimateReplaceUseSkills, skill.id, &UseSkill::id) > 0;
}

// What stays hits again and again; what flies through an enemy only as long as that takes.
int HitsOf(const ResourceSkill& skill) {
  constexpr float width = 2;  // of an enemy and of what meets it, in world units
  if (skill.interval <= 0) return 1;
  const bool flies = skill.ContainsTag(Tag::SHOT) && skill.velocity > 0;
  const float stay = flies ? std::min(skill.time, width / skill.velocity) : skill.time;
  return std::clamp(1 + int(stay / skill.interval), 1, std::max(skill.penetrationCnt, 1));
}

float ForceOfSkill(const ResourceSkill& skill, const TItem& weapon, int shotsOfUnit, int depth = 0) {
  constexpr int deepest = 3;  // skills that set each other off
  const int level = std::max(weapon.level(), 1);
  const network::TItemOption& options = weapon.option();
  const int shots = CountShots(skill, level, shotsOfUnit, &options.shuriken_option(),
                               options.has_ultimate_shuriken_option() ? &options.ultimate_shuriken_option() : nullptr);
  float force = skill.param1.Get(level) / 100 * float(shots * HitsOf(skill)) * ForceOf(&weapon, &skill).damage;
  for (const UseSkill& next : skill.consecutiveUseSkills) {
    const ResourceSkill* known = depth < deepest ? ResourceSkill::Get(next.id) : nullptr;
    const float chance = next.condition == UseSkillCondition::PROB   ? next.GetProbPercent(level)
                         : next.condition == UseSkillCondition::NONE ? 1
                                                                     : 0;
    if (known) force += chance * ForceOfSkill(*known, weapon, shotsOfUnit, depth + 1);
  }
  return force;
}

// What the options for mana add to a cost.
int ManaOfOptions(const TItem* weapon, const ConditionValue<int> ResourceItem::* plain,
                  const UltimateShurikenOption::Option<int> UltimateShurikenOption::* ultimate) {
  const ResourceItem* row = weapon ? ResourceItem::Get(weapon->data_id()) : nullptr;
  if (!row) return 0;
  const int level = weapon->option().shuriken_option().mp_cost(),
            ultimateLevel = weapon->option().ultimate_shuriken_option().mp_cost();
  int mana = level > 0 ? (row->*plain).Get(level) : 0;
  if (ultimateLevel > 0 && row->ultimateShurikenOption)
    mana += ((*row->ultimateShurikenOption).*ultimate).value.Get(ultimateLevel);
  return mana;
}

const ResourceSkill* SkillOf(const TItem& weapon) {
  const ResourceItem* row = ResourceItem::Get(weapon.data_id());
  const ResourceSkill* usual = row ? ResourceSkill::Get(row->defaultSkillID) : nullptr;
  const int steps = usual ? std::min(CountAwakenings(weapon), int(usual->awakenReplaceUseSkills.size())) : 0;
  const ResourceSkill* awakened =
      steps > 0 ? ResourceSkill::Get(usual->awakenReplaceUseSkills[size_t(steps - 1)].id) : nullptr;
  return awakened ? awakened : usual;
}

}  // namespace

bool IsUltimateSkill(const ResourceSkill& skill) {
  const ResourceItem* item = ResourceItem::Get(skill.defaultItemID);
  return item && item->type != ItemType::WEAPON;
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

int ManaOf(const ResourceSkill& skill, const TItem* weapon) {
  return skill.mpCost +
         ManaOfOptions(weapon, &ResourceItem::shurikenOptionMPCostDelta, &UltimateShurikenOption::mpCost);
}

int TotalManaOf(const ResourceSkill& skill, int level, const TItem* weapon) {
  return skill.totalMpCost.Get(level) +
         ManaOfOptions(weapon, &ResourceItem::shurikenOptionTotalMPCostDelta, &UltimateShurikenOption::totalMPCost);
}

float CoolTimeOf(const ResourceSkill& skill, int level, float savedShare) {
  return skill.fixedCoolTime.Empty() ? skill.coolTime.Get(level) * (1 - savedShare) : skill.fixedCoolTime.Get(level);
}

WeaponUse UseOf(const TItem& weapon, int shotsOfUnit) {
  const ResourceSkill* skill = SkillOf(weapon);
  if (!skill) return {};
  const int level = std::max(weapon.level(), 1);
  return {.isThrown = skill->ContainsTag(Tag::ATTACK),
          .mana = skill->mpCost,
          .pause = std::max(CoolTimeOf(*skill, level), 0.0f),
          .force = ForceOfSkill(*skill, weapon, shotsOfUnit)};
}
