/*
 * Rolls the options that set one piece apart from another and changes them later. RollOptions
 * fills a new item from its row's ranges, taking sub options through AddSubOption, while
 * RaiseSubOption and CanRise work on those already there. Groups come from OptionSourceOf(row),
 * but counts and level ranges from the row itself.
 */
#include "server/model/Options.h"

#include "rules/Dice.h"
#include "rules/Items.h"
#include "server/model/Items.h"

static void Set(network::TItemWeaponOption& option, const WeaponOptionGroup& group, int level) {
  option.set_id(group.id);
  // The inner max keeps the upper bound at 1 or more, since std::clamp needs bounds in order; a
  // group with maxLevel 0 gives level 1.
  option.set_level(std::clamp(level, 1, std::max(group.maxLevel, 1)));
}

float WeightOf(const WeaponOptionGroup& group) { return group.enabled ? group.weight : 0; }

void RollOptions(network::TItem& item, const ResourceItem& row) {
  constexpr int64_t lockedTamaSlot = -1;
  // Items that are neither pieces nor have a parent option leave without an option message.
  if (!IsPiece(row) && row.parentOption == 0) return;
  const ResourceItem& source = OptionSourceOf(row);
  network::TItemOption& option = *item.mutable_option();

  // As if it had been raised to its level
  int main = Dice::Between(row.mainOptionInitMinLevel, row.mainOptionInitMaxLevel);
  // A roll of 2 on an item of level 5 gives 6; levels 0 and 1 add nothing.
  option.set_main_option_level(main + std::max(item.level() - 1, 0));
  // A count above the number of groups that can be drawn does no harm: the loop below stops at the
  // first failed AddSubOption.
  int options = Dice::Between(row.optionInitMinCount, row.optionInitMaxCount);
  while (options > 0 && AddSubOption(option, row)) options--;
  if (auto* element =
          row.elementOptionInitMaxLevel > 0 ? Dice::Pick(source.weaponElementOptionGroups, WeightOf) : nullptr) {
    int level = Dice::Between(row.elementOptionInitMinLevel, row.elementOptionInitMaxLevel);
    Set(*option.mutable_weapon_element_option(), *element, level);
  }
  if (auto* prefix =
          Dice::Chance(row.prefixOptionProbPercent) ? Dice::Pick(source.weaponPrefixOptionGroups, WeightOf) : nullptr) {
    option.set_weapon_prefix_option_id(prefix->id);
  }
  constexpr int mostSlots = 100;  // whatever a row says
  for (int left = std::min(Dice::Between(row.minOrbSlot, row.maxOrbSlot), mostSlots); left > 0; left--)
    option.add_orbs();
  // The first slots are open with id 0, the rest locked: a minimum of 1 and a maximum of 3 give 0,
  // -1, -1.
  for (int i = 0; i < std::min<int>(row.maxTamaSlot, mostSlots); i++)
    option.add_tamas()->set_id(i < row.minTamaSlot ? 0 : lockedTamaSlot);
  if (row.maxDurability > 0) option.set_durability(row.maxDurability);
}

bool AddSubOption(network::TItemOption& option, const ResourceItem& row) {
  const WeaponOptionGroup* added = Dice::Pick(OptionSourceOf(row).weaponOptionGroups, [&](auto& group) {
    bool isThere = std::ranges::count(option.weapon_options(), group.id, &network::TItemWeaponOption::id) > 0;
    // Weight 0 keeps a group that the piece already has out of the draw, so no sub option appears
    // twice.
    return isThere ? 0 : WeightOf(group);
  });
  if (added) Set(*option.add_weapon_options(), *added, 1);
  return added;
}

bool CanRise(const network::TItemWeaponOption& sub, const ResourceItem& row) {
  const WeaponOptionGroup* group = OptionSourceOf(row).weaponOptionGroups.Find(sub.id());
  return group && sub.level() < group->maxLevel;
}

bool RaiseSubOption(network::TItemOption& option, const ResourceItem& row) {
  // The weight is a yes or no, so those that can rise have equal chances.
  auto* lucky = Dice::Pick(option.weapon_options(), [&](auto& sub) { return CanRise(sub, row); });
  // Only the drawn one matches the address and gains 1; without a draw the pointer is null and the
  // levels stay.
  for (auto& sub : *option.mutable_weapon_options()) sub.set_level(sub.level() + (&sub == lucky));
  return lucky;
}

void MoveReroll(Account& account, const network::TItem& before, const network::TItem& after) {
  // The ticket is looked up by the old piece's row and moved only if it still points at that
  // piece.
  network::TItem* ticket = account.FindItemByDataID(RowOf(before.data_id()).rerollUtilityID.Get(1));
  if (ticket && RerollTargetID(*ticket) == before.id()) SetRerollTargetID(*ticket, after.id());
}
