/*
 * Reads skill conditions and percentages from table texts; "25" becomes a share of 0.25.
 */
#include "data/UnitEffects.h"

#include "data/TableElement.h"

bool ReadTableText(std::string_view text, UseSkillCondition& value) {
  // The explicit argument picks the enum template; a plain call would recurse here.
  if (!text.empty() && !ReadTableText<UseSkillCondition>(text, value)) value = UseSkillCondition::UNKNOWN;
  return true;
}

bool ReadTableText(std::string_view text, Chance& value) {
  if (!ReadTableText(text, value.share)) return false;
  value.share /= 100;
  return true;
}
