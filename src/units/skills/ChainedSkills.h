#pragma once
// When a skill sets off another one, or gives it its place.
#include <functional>

#include "units/skills/SkillCast.h"

struct ResourceSkill;
struct UseSkill;

// Whether the other one is cast now; `hit`: the first has just hit somebody. The unit must not have the buff that
// excludes it.
bool IsValid(const UseSkill& entry, const MovableUnit& unit, int level, bool hit = false);
// The same without a look at buffs. `random` draws a number from 0 to 1, if it comes to that.
bool IsValid(const UseSkill& entry, const std::function<float()>& random, int level, bool hit = false);

// What a weapon casts instead since it was awakened; null for one that was not.
const UseSkill* AwakenedSkill(const ResourceSkill& resSkill, const WeaponOptions& options);

// Tables can let skills set each other off in a circle: somewhere it must end.
bool IsTooDeep(const SkillCast& cast);
