#include "rules/Inheritance.h"

#include "data/ItemRecords.h"
#include "data/ResourceItem.h"

bool CanHandDownTo(const network::TItem& source, const network::TItem& target) {
  const ResourceItem *from = GetData(source), *to = GetData(target);
  if (!from || !to || source.id() == target.id() || from->type != ItemType::GEAR || to->inheritOptionItemID == 0)
    return false;
  const bool isSimilar = from->grade == to->grade && from->parentOption == to->parentOption &&
                         (from->quality == to->quality || from->quality == to->quality - 1);
  // Asked again after a lost reply, the source has nothing left to give.
  const bool isFresh = source.level() <= 1 && source.option().weapon_options().empty();
  return isSimilar && !isFresh;
}
