#pragma once
// How equipment grows, as far as its rows alone say.
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"

enum class SubOptionChange { NONE, ONE, ALL, ALL_AND_SPECIAL };

// On the way from `level` to the next. Gear gets its sub-options by unlocking instead.
inline SubOptionChange SubOptionWillModify(const ResourceItem& row, int level) {
  if (row.type == ItemType::GEAR) return SubOptionChange::NONE;
  if (level == 2 || level == 6 || level == 10 || level == 14) return SubOptionChange::ONE;
  bool hasSpecial = row.ContainsTag(Tag::ELEMENT_WEAPON) || !row.weaponReplaceSkillDataIDs.empty();
  if (level == 19 && hasSpecial) return SubOptionChange::ALL_AND_SPECIAL;
  return level == 19 || level == 24 || level == 29 ? SubOptionChange::ALL : SubOptionChange::NONE;
}

// What one unit of a material gives back to a piece.
inline int64_t RepairPerUnit(const ResourceItem& material, const ResourceItem& piece) {
  float share = std::max(material.addDurabilityPercent, 0.0f) / 100 * float(piece.maxDurability);
  return int64_t(std::max(material.addDurability, 0)) + Saturate<int>(share);
}
