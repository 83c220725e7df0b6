/*
 * Allows handing down only between different items of equal grade, where the target's quality is
 * the same or one higher: from 3 to 3 or 4.
 */
#include "rules/Inheritance.h"

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "rules/Items.h"

bool CanHandDownTo(const network::TItem& source, const network::TItem& target) {
  const ResourceItem *from = GetData(source), *to = GetData(target);
  if (!from || !to || source.id() == target.id() || from->type != ItemType::GEAR || to->inheritOptionItemID == 0)
    return false;
  return from->grade == to->grade && (from->quality == to->quality || from->quality == to->quality - 1);
}
