// What a cast of the player's own unit does more than another's: it is counted, aims by itself and is told to
// everybody.
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "net/messages/field.pb.h"
#include "units/effects/FieldEffects.h"
#include "units/skills/ChainedSkills.h"
#include "units/skills/PlayerSkills.h"
#include "world/GameContainer.h"

bool PlayerSkills::CanCastUnseen() const {
  constexpr int onlyMap = 70000;
  GameContainer* field = GameContainer::Get();
  return field && field->resMap && field->resMap->id == onlyMap;
}

int PlayerSkills::CountUse(const ResourceSkill& skill) {
  const bool isReset = skill.resetStackBuffID > 0 && HasBuffByDataID(skill.resetStackBuffID);
  if (isReset || GetSkillStackCoolingTime(skill.id) > 0) return skillStack[skill.id] = 0;
  return skillStack[skill.id]++;
}

// --- aiming

void PlayerSkills::Aim(const ResourceSkill& skill, SkillCast& cast) {
  const float nearby = resUnit->awareSquaredDistance;
  if (skill.ContainsTag(Tag::TARGET_POSITION) || (!cast.pos && skill.ContainsTag(Tag::TARGET_POSITION_FALLBACK))) {
    if (lastTargetPosition && (*lastTargetPosition - position).LengthSquared() < nearby)
      cast.pos = lastTargetPosition;
    else if (MovableUnit* enemy = GetClosestEnemy(nearby))
      cast.pos = enemy->position;
  }
  GameContainer* field = GameContainer::Get();
  if (skill.ContainsTag(Tag::TARGET_DIRECTION) && !(field && field->GetUnitByID(cast.targetUnitID))) {
    if (MovableUnit* enemy = GetClosestEnemy(4 * nearby)) cast.targetUnitID = enemy->ID();
  }
  if (field && skill.ContainsTag(Tag::TARGET_ENEMY_CENTER)) LookAtEnemies();
}

void PlayerSkills::LookAtEnemies() {
  const float aware = AwareDistance();
  Vec2 sum;
  int count = 0;
  for (MovableUnit* unit : GameContainer::Get()->Units()) {
    const Vec2 place = unit->GetClosestAttackPosition(position);
    if (!IsValidTarget(unit) || (place - position).LengthSquared() >= aware * aware) continue;
    sum += place;
    count++;
  }
  if (count > 0) LookAt(sum / float(count));
}

// --- what follows from it

void PlayerSkills::Announce(const ResourceSkill& skill, const SkillCast& cast, int stack) {
  if (cast.send) Report(cast, stack);
  CastChained(skill, cast, stack);
  if (skill.ContainsTag(Tag::REDUCE_ALL_SKILL_COOLTIMES)) ReduceAllSkillCooltimes(skill.param1.Get(cast.level));
  ShakeCamera(skill.selfCameraShake, skill.selfCameraShakeDuration, skill.selfCameraShakeDelay);
}

void PlayerSkills::Report(const SkillCast& cast, int stack) {
  GameContainer* field = GameContainer::Get();
  if (!field) return;
  network::UnitShotSkill& use = *field->packedUnitPackets->add_unit_shot_skills();
  use.set_data_skill_id(cast.dataID);
  use.set_target_unit_id(cast.targetUnitID);
  use.set_level(cast.level);
  use.set_stack(stack);
  use.set_seed(cast.seed);
  use.set_pos_x(cast.pos->x);
  use.set_pos_y(cast.pos->y);
  use.set_dir_x(cast.dir->x);
  use.set_dir_y(cast.dir->y);
  use.set_forced(cast.forced);
  use.set_play_animation(cast.playAnimation);
  if (cast.options.shuriken) *use.mutable_shuriken_option() = *cast.options.shuriken;
  if (cast.options.ultimate) *use.mutable_ultimate_shuriken_option() = *cast.options.ultimate;
  for (const Ref<MovableUnit>& unit : cast.excludedTargets) {
    if (unit) use.add_excluded_target_unit_ids(unit->ID());
  }
}

// Those of each use, and one of those that take turns
void PlayerSkills::CastChained(const ResourceSkill& skill, const SkillCast& cast, int stack) {
  SkillCast next = cast;
  next.depth++;
  next.level = -1;
  next.forced = next.playAnimation = false;
  next.send = true;
  for (const ::UseSkill& entry : skill.useSkills) {
    if (IsValid(entry, *this, cast.level)) CastEntry(entry, next);
  }
  const int count = int(skill.stackUseSkills.size());
  if (count == 0 || GetSkillStackCoolingTime(skill.id) > 0) return;
  const int first = std::clamp(cast.options.shuriken ? cast.options.shuriken->stack() : 0, 0, count - 1);
  const ::UseSkill& entry = skill.stackUseSkills[first + stack % (count - first)];
  if (!IsValid(entry, *this, cast.level)) return;
  CastEntry(entry, next);
  MarkSkillStackCooling(skill.id);
}

bool PlayerSkills::CastEntry(const ::UseSkill& entry, const SkillCast& cast) {
  auto use = [&](int skill) {
    SkillCast one = cast;
    one.dataID = skill;
    return UseSkill(one);
  };
  if (entry.exclusiveBuffBackup != 0) {
    return use(HasBuffByDataID(entry.exclusiveBuffID) ? entry.exclusiveBuffBackup : entry.id);
  }
  return use(entry.id) || use(entry.backup);
}
