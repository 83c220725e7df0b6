// Levels of equipment beyond what the table does for everything: sub-options on the way, a higher cap, handing down.
#include "net/messages/items/growth.pb.h"
#include "rules/Dice.h"
#include "rules/EquipmentGrowth.h"
#include "rules/Inheritance.h"
#include "rules/LevelUp.h"
#include "server/Players.h"
#include "server/model/Goals.h"
#include "server/model/Options.h"
#include "server/model/Slots.h"
#include "server/world/items/Requests.h"

using network::TItem;
using network::TItemOption;

namespace {

void AddSpecialOption(TItemOption& option, const ResourceItem& row) {
  auto* element = Dice::Pick(OptionSourceOf(row).weaponElementOptionGroups, WeightOf);
  if (element && row.ContainsTag(Tag::ELEMENT_WEAPON) && !option.has_weapon_element_option()) {
    option.mutable_weapon_element_option()->set_id(element->id);
    option.mutable_weapon_element_option()->set_level(std::max(row.elementOptionInitMaxLevel, 1));
  }
  auto* skill = Dice::Pick(row.weaponReplaceSkillDataIDs, [](int) { return 1; });
  if (skill && option.weapon_replace_skill_data_id() == 0) option.set_weapon_replace_skill_data_id(*skill);
}

void ChangeSubOptions(TItemOption& option, const ResourceItem& row, SubOptionChange change) {
  if (change == SubOptionChange::NONE) return;
  if (change == SubOptionChange::ALL_AND_SPECIAL) AddSpecialOption(option, row);
  if (change != SubOptionChange::ONE) {
    for (auto& sub : *option.mutable_weapon_options()) sub.set_level(sub.level() + CanRise(sub, row));
  }
  bool isAdded = option.weapon_options_size() < row.optionInitMaxCount && AddSubOption(option, row);
  if (!isAdded && change == SubOptionChange::ONE) RaiseSubOption(option, row);
}

void Upgrade(Raising& raise) {
  TItem& item = raise.item;
  const int level = item.level();
  if (item.count() < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  RaiseByTable(raise);
  for (int left = level; left < item.level(); left++) {
    ChangeSubOptions(*item.mutable_option(), raise.row, SubOptionWillModify(raise.row, left));
  }
}

network::ExtendLevelItem::Result Extend(WorldPlayer& player, const network::ExtendLevelItem& request) {
  TItem& item = OwnedPiece(player.Me(), request.target_item_id());
  Demand(MayExtend(player.Me(), item));
  Pay(player.Me(), NextBill(item));
  item.mutable_option()->set_max_level(item.level() + 1);
  return {};
}

// The source stays, and begins anew.
network::InheritOptionItem::Result Inherit(WorldPlayer& player, const network::InheritOptionItem& request) {
  TItem& source = OwnedPiece(player.Me(), request.source_item_id());
  TItem& target = OwnedPiece(player.Me(), request.target_item_id());
  const ResourceItem& row = RowOf(target.data_id());
  if (!CanHandDownTo(source, target)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  if (IsInUse(player.Me(), source)) throw Refusal{StatusCode::FAILED_EQUIPPED};
  Pay(player.Me(), {{row.inheritOptionItemID, row.inheritOptionCount}});

  TItemOption &from = *source.mutable_option(), &to = *target.mutable_option();
  target.set_level(source.level());
  to.set_main_option_level(from.main_option_level());
  to.set_max_level(std::max(from.max_level(), to.max_level()));
  *to.mutable_weapon_options() = from.weapon_options();
  while (to.weapon_options_size() > std::max(row.optionMaxCount, 0)) to.mutable_weapon_options()->RemoveLast();
  to.clear_prob_failed_cnt();
  source.set_level(1);
  from.set_main_option_level(1);
  from.clear_max_level();
  from.clear_weapon_options();
  from.clear_prob_failed_cnt();
  ReachInDeed(player.Me(), {Tag::ACH_LEVEL_UP_ITEM_CONDITION, target.data_id(), target.level()});
  return {};
}

const RulesByKind rules{{IsEquipment, Upgrade}};
const Handlers handlers{Extend, Inherit};

}  // namespace
