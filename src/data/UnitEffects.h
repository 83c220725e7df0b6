#pragma once
// What buffs and skills do to the look of a unit, and the skills that they set off.
#include "core/Collections.h"
#include "data/TableFields.h"

// Where something sits on a unit's body
ENUM(UnitSkinPosition, NONE, HEAD, ROTATE, TARGET, CANVAS, CENTER, FOOT)
ENUM(EffectTarget, NONE, UNIT, SKILL)  // of a buff: the unit that has it, or the skills which that casts

// Afterimages
struct AddGhostTrail {
  using AttachTo = EffectTarget;
  FIELD(EffectTarget, attachTo);
  FIELD(float, timeToDisappear);   // seconds
  FIELD(bool, dependsOnDistance);  // one for each stretch of way, rather than for each moment
  FIELD(float, delay);
  FIELD(Color, tintColor);
  FIELD(Color, tintEndColor, 1, 1, 1, 0);
  FIELD(Color, darkColor, 0, 0, 0, 0);
  FIELD(Color, darkEndColor, 0, 0, 0, 0);
};

// Flashes
struct AddGlitter {
  using AttachTo = EffectTarget;
  FIELD(EffectTarget, attachTo);
  FIELD(float, timeToDisappear);  // seconds that one lasts
  FIELD(int, loop, -1);           // how many; -1 without end
  FIELD(bool, yoyo, true);        // forth and back
  FIELD(float, loopDelay);
  FIELD(Color, tintColor);
  FIELD(Color, tintEndColor);
  FIELD(Color, darkColor, 0, 0, 0, 0);
  FIELD(Color, darkEndColor, 0, 0, 0, 0);
};

struct AddCutScene {
  FIELD(float, timeToDisappear);  // seconds
  FIELD(TemplatePath, prefab);
};

ENUM(UseSkillCondition, UNKNOWN, NONE, PROB, KILL, LEVEL, HIT)
// A condition that this program does not know never holds.
bool ReadTableText(std::string_view text, UseSkillCondition& value);

// From 0 to 1; a table says it in percent.
struct Chance {
  float share = 0;
  operator float() const { return share; }
};
bool ReadTableText(std::string_view text, Chance& value);

// Another skill that is cast along: <UseSkill Condition="PROB" ProbPercent="20,25,30">2003</UseSkill>
// Whether its condition holds is worked out where units are known.
struct UseSkill {
  using Condition = UseSkillCondition;

  CONTENT(SkillID, id);
  FIELD(SkillID, backup);  // when `id` cannot be cast
  FIELD(Condition, condition, Condition::NONE);
  FIELD(int, minLevel);
  FIELD_FROM("ProbPercent", List<Chance>, probList);  // by level
  // Not while the unit has this buff; with a backup that one is cast then.
  FIELD(BuffID, exclusiveBuffID);
  FIELD(SkillID, exclusiveBuffBackup);

  float GetProbPercent(int level) const { return Utility::GetClamped(probList, level - 1); }
};
