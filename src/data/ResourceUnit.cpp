/*
 * Looks up a unit's stats by trait, and reads or pairs the parts of companions.
 */
#include "data/ResourceUnit.h"

#include "data/LeveledValues.h"
#include "data/TableElement.h"

const AddStats* ResourceUnit::TraitAddStats(TomoTraitType type, TomoPartType slot, int idx) const {
  if (idx < 1 || type == TomoTraitType::UNKNOWN || slot == TomoPartType::Unknown) return nullptr;
  // Searched from the back, so of several matching entries the last one counts.
  for (const TraitStats& trait : traitAddStats | std::views::reverse) {
    if (trait.type == type && trait.slot == slot && trait.idx == idx) return &trait.addStats;
  }
  return nullptr;
}

ResourceTomo::PartType ResourceTomo::PartToColor(PartType part) {
  bool hasColor = part >= PartType::Body && part <= PartType::Wing;
  // Relies on the enum's order: Tail is 1 and BodyColor 7, which gives 8, TailColor. Charm lies
  // past Wing and has none.
  return hasColor ? PartType(int(part) + int(PartType::BodyColor)) : PartType::Unknown;
}

std::vector<ResourceTomo::Part::Trait> ResourceTomo::Part::ReadTraits() {
  const TableElement* element = TableElement::Current();
  return element ? ReadLeveledValues<Trait>(*element, "addTraits") : std::vector<Trait>();
}
