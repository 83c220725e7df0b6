/*
 * Adds up the stats of one piece of gear into the caller's vector: its row, its rolled options,
 * its orbs and, by recursion, its tamas.
 */
#include "rules/GearStats.h"

#include <algorithm>

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "rules/Items.h"
#include "rules/Rerolls.h"

void AddPiece(const network::TItem& item, std::vector<float>& stats) {
  const ResourceItem* row = GetData(item);
  const network::TItemOption& option = item.option();
  // A row without a highest durability cannot break. Tamas pass through the same test when their
  // turn comes.
  if (!row || (row->maxDurability > 0 && option.durability() < 1)) return;
  auto add = [&](const WeaponOptionGroup* group, int level) {
    if (group && !group->deprecated) group->addStats.Apply(stats, std::min(level, group->maxLevel), 1);
  };
  const ResourceItem& source = OptionSourceOf(*row);
  const int level = std::max(GetOptionLevel(item), 1);
  // The main stats follow the option level, the equip stats the item's own level; both count from
  // 1 at least.
  row->addStats.Apply(stats, level, 1);
  row->equipAddStats.Apply(stats, std::max(item.level(), 1), 1);
  add(source.weaponPrefixOptionGroups.Find(option.weapon_prefix_option_id()), level);
  add(source.weaponElementOptionGroups.Find(option.weapon_element_option().id()),
      option.weapon_element_option().level());
  for (auto& sub : option.weapon_options()) add(source.weaponOptionGroups.Find(sub.id()), sub.level());
  for (const network::TItem& orb : option.orbs()) {
    if (const ResourceItem* kind = GetData(orb)) kind->addStats.Apply(stats, std::max(orb.level(), 1), 1);
  }
  for (const network::TItem& tama : option.tamas()) AddPiece(tama, stats);
}
