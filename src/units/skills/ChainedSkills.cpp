#include "units/skills/ChainedSkills.h"

#include "core/Random.h"
#include "data/ResourceSkill.h"
#include "engine/base/Log.h"
#include "net/messages/items.pb.h"
#include "units/MovableUnit.h"

bool IsValid(const UseSkill& entry, const std::function<float()>& random, int level, bool hit) {
  using enum UseSkillCondition;
  if (entry.id <= 0) return false;
  switch (entry.condition) {
    case NONE:
      return true;
    case PROB:
      return random() < entry.GetProbPercent(level);
    case LEVEL:
      return level >= entry.minLevel;
    case HIT:
      return hit;
    default:
      return false;
  }
}

bool IsValid(const UseSkill& entry, const MovableUnit& unit, int level, bool hit) {
  bool isExcluded =
      entry.exclusiveBuffBackup == 0 && entry.exclusiveBuffID > 0 && unit.HasBuffByDataID(entry.exclusiveBuffID);
  return !isExcluded && IsValid(entry, [] { return Utility::RandomRange(0.0f, 1.0f); }, level, hit);
}

const UseSkill* AwakenedSkill(const ResourceSkill& resSkill, const WeaponOptions& options) {
  int steps = options.shuriken ? options.shuriken->awaken_options_size() : 0;
  steps = std::min(steps, int(resSkill.awakenReplaceUseSkills.size()));
  return steps > 0 ? &resSkill.awakenReplaceUseSkills[steps - 1] : nullptr;
}

bool IsTooDeep(const SkillCast& cast) {
  constexpr int deepest = 8;
  if (cast.depth <= deepest) return false;
  LogError("Skill {} sets itself off without end", cast.dataID);
  return true;
}
