/*
 * Decides what an option can be redrawn into, when one may be chosen outright, and whether a count
 * may be bought. GetRerollsLeft links the last two: at 0 the choice opens and buying is refused,
 * so an item is offered one or the other.
 */
#include "rules/Rerolls.h"

#include <algorithm>
#include <climits>

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "rules/Bill.h"
#include "rules/Items.h"

const ResourceItem& OptionSourceOf(const ResourceItem& row) {
  const ResourceItem* source = ResourceItem::Get(row.parentOption);
  return source ? *source : row;
}

// Skins keep the grade of an option, and may get whatever has not been withdrawn.
std::vector<OptionChoice> OptionChoicesOf(const ResourceItem& row, const network::TItemOption& option, OptionKind kind,
                                          int optionID) {
  std::vector<OptionChoice> choices;
  if (kind == OptionKind::WEAPON_SKILL) {
    for (int id : row.weaponReplaceSkillDataIDs) choices.push_back({id, id == option.weapon_replace_skill_data_id()});
    return choices;
  }
  const ResourceItem& source = OptionSourceOf(row);
  const bool isSub = kind == OptionKind::SUB;
  // Only avatars are bound to the old option's grade. Without an old one, or for a group of grade
  // 0, any grade will do.
  const WeaponOptionGroup* old = row.type == ItemType::AVATAR ? source.weaponOptionGroups.Find(optionID) : nullptr;
  for (const WeaponOptionGroup& group : isSub ? source.weaponOptionGroups : source.weaponElementOptionGroups) {
    if (row.type == ItemType::AVATAR ? group.deprecated : !group.enabled) continue;
    if (old && group.grade != 0 && group.grade != old->grade) continue;
    const bool isOwned =
        isSub ? std::ranges::count(option.weapon_options(), group.id, &network::TItemWeaponOption::id) > 0
              : group.id == option.weapon_element_option().id();
    choices.push_back({group.id, isOwned, group.weight});
  }
  return choices;
}

int64_t GetRerollsLeft(const network::TItem& item) {
  const ResourceItem* row = GetData(item);
  // Without a row the count stays far from 0, so it never opens a choice.
  if (!row) return INT_MAX;
  // Limits are looked up from key 1 on, by how many were used before. With a limit of 10 and 7
  // draws, 3 are left. Adding 1.0 makes it a double, which can't overflow like an int.
  const int limit = row->rerollLimit.Get(Saturate<int>(item.option().reroll_limit_cnt() + 1.0));
  return std::max<int64_t>(int64_t(limit) - item.option().reroll_cnt(), 0);
}

Verdict MayChooseOption(const network::TItem& item, int optionID) {
  const ResourceItem* row = GetData(item);
  const WeaponOptionGroup* old = row ? OptionSourceOf(*row).weaponOptionGroups.Find(optionID) : nullptr;
  // A withdrawn option may be replaced without waiting for the draws, except on avatars.
  const bool isGone = old && old->deprecated && row->type != ItemType::AVATAR;
  if (isGone || GetRerollsLeft(item) == 0) return {};
  return {StatusCode::CANNOT_DO_NOW, "Popup_EquipmentSubOptionChange_InsufficientRerollCount_Toast"};
}

Verdict MayAddReroll(const Owner& owner, const network::TItem& item) {
  const auto refused = [](int status, const char* why) {
    return Verdict{status, std::string("Popup_Utility_Add_Reroll_Count_Toast_") + why};
  };
  const ResourceItem* row = GetData(item);
  // A price of INT_MAX stands for not on offer.
  if (!row || row->addRerollCost == INT_MAX) return refused(StatusCode::CANNOT_DO_NOW, "NoAddRerollCount");
  if (GetRerollsLeft(item) == 0) return refused(StatusCode::CANNOT_DO_NOW, "OptionChoosable");
  const Verdict money = MayPay(owner, {{ItemIDs::UTILITY_ADD_REROLL_COUNT, row->addRerollCost}});
  // Keeps the status that MayPay gave, but tells the player a reason of this screen.
  return money ? money : refused(money.status, "NoItem");
}
