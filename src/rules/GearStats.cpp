#include "rules/GearStats.h"

#include <algorithm>
#include <functional>

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "rules/Items.h"
#include "rules/Rerolls.h"

void AddPiece(const network::TItem& item, std::vector<float>& stats) {
  const ResourceItem* row = GetData(item);
  const network::TItemOption& option = item.option();
  if (!row || (row->maxDurability > 0 && option.durability() < 1)) return;
  auto add = [&](const WeaponOptionGroup* group, int level) {
    if (group && !group->deprecated) group->addStats.Apply(stats, std::min(level, group->maxLevel), 1);
  };
  const ResourceItem& source = OptionSourceOf(*row);
  const int level = std::max(GetOptionLevel(item), 1);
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

GearGains::GearGains(std::vector<float> stats, WeaponsInHand weapons)
    : stats(std::move(stats)),
      weapons(std::move(weapons)),
      ready(this->weapons, this->stats),
      power(ready.PowerOf(this->stats)) {}

const std::vector<float>& GearGains::Without(const network::TItem* worn) const {
  auto [found, isNew] = without.try_emplace(worn, stats);
  if (!isNew || !worn) return found->second;
  std::vector<float> lost(stats.size());
  AddPiece(*worn, lost);
  std::ranges::transform(stats, lost, found->second.begin(), std::minus());
  return found->second;
}

float GearGains::Of(const network::TItem& piece, const network::TItem* worn) const {
  std::vector<float> changed = Without(worn);
  AddPiece(piece, changed);
  return (ready.Fits(changed) ? ready.PowerOf(changed) : PowerOf(changed, weapons)) - power;
}
