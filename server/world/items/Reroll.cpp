// Re-rolling and unlocking options, for items of every kind. An item needs only a `ParentOption`; its `RerollUtilityID`
// and `AddOptionsUtilityID` name tickets with the tags below.
//
// A result waits on the ticket's record until the player decides. After `RerollLimit` re-rolls one option may be
// chosen, and the count begins anew towards the next limit.
#include "core/ItemIDs.h"
#include "net/records/Parameters.h"
#include "rules/Dice.h"
#include "rules/Items.h"
#include "server/model/Options.h"
#include "server/world/items/Requests.h"

using network::TItem;
using network::TItemOption;

namespace {

// An option by the id of its group or skill or, below 0, by the complement of its place among the sub-options.
struct Place {
  Place(TItemOption& option, int key) : option(option) {
    auto& subs = *option.mutable_weapon_options();
    for (int i = 0; i < subs.size(); i++) {
      if (key == ~i || key == subs[i].id()) sub = &subs[i];
    }
    isElement = !sub && key > 0 && key == option.weapon_element_option().id();
    id = sub ? sub->id() : isElement || key == option.weapon_replace_skill_data_id() ? key : 0;
  }

  // What it may become: nothing that the item has already.
  std::vector<OptionChoice> Candidates(const ResourceItem& row) const {
    const OptionKind kind = sub ? OptionKind::SUB : isElement ? OptionKind::ELEMENT : OptionKind::WEAPON_SKILL;
    std::vector<OptionChoice> all = OptionChoicesOf(row, option, kind, id);
    std::erase_if(all, [](const OptionChoice& one) { return one.isOwned; });
    return all;
  }

  void Become(int other) {
    if (sub)
      sub->set_id(other);
    else if (isElement)
      option.mutable_weapon_element_option()->set_id(other);
    else
      option.set_weapon_replace_skill_data_id(other);
  }

  TItemOption& option;
  network::TItemWeaponOption* sub = nullptr;
  bool isElement;
  int id;  // 0: the item has no such option
};

int Choose(const Place& place, const TItem& item, const ResourceItem& row, int wishedID) {
  if (std::ranges::count(place.Candidates(row), wishedID, &OptionChoice::id) == 0)
    throw Refusal{StatusCode::BAD_REQUEST};
  Demand(MayChooseOption(item, place.id));
  if (GetRerollsLeft(item) > 0) return wishedID;  // the old one is gone, which costs nothing
  place.option.clear_reroll_cnt();
  place.option.set_reroll_limit_cnt(place.option.reroll_limit_cnt() + 1);
  return wishedID;
}

int Roll(Using& use, const Place& place, const ResourceItem& row) {
  const std::vector<OptionChoice> candidates = place.Candidates(row);
  const OptionChoice* drawn = Dice::Pick(candidates, [](const OptionChoice& one) { return one.weight; });
  if (!drawn) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  Pay(use.me, {{use.row.id, row.rerollCost}});
  place.option.set_reroll_cnt(place.option.reroll_cnt() + 1);
  return drawn->id;
}

void EndReview(Using& use) {
  if (!use.item || RerollTargetID(*use.item) == 0) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoReview"};
  TItem& ticket = *use.item;
  if (TItem* item = use.me.FindItem(RerollTargetID(ticket)); item && use.request.param1() == 1) {
    Place place(*item->mutable_option(), RerolledOption(ticket));
    if (place.id != 0 &&
        std::ranges::count(place.Candidates(RowOf(item->data_id())), RerollResult(ticket), &OptionChoice::id)) {
      place.Become(RerollResult(ticket));
    }
  }
  SetRerollTargetID(ticket, 0);
  RerolledOption.Clear(ticket);
  RerollResult.Clear(ticket);
}

void Reroll(Using& use) {
  if (use.request.target_item_id() == 0) return EndReview(use);
  TItem& ticket = RecordOf(use.me, use.row.id);
  const TItem* waiting = use.me.FindItem(RerollTargetID(ticket));
  if (waiting && GetItemCount(*waiting) > 0) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_ReviewWaits"};
  TItem& item = OwnedPiece(use.me, use.request.target_item_id());
  const ResourceItem& row = RowOf(item.data_id());
  const Place place(*item.mutable_option(), use.request.param2());
  if (place.id == 0 || row.rerollUtilityID.Get(1) != use.row.id)
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  const int result = use.request.cnt() == 0 ? Choose(place, item, row, use.request.param3()) : Roll(use, place, row);
  SetRerollTargetID(ticket, item.id());
  RerolledOption.Set(ticket, place.id);
  RerollResult.Set(ticket, result);
}

void Unlock(Using& use) {
  TItem& item = OwnedPiece(use.me, use.request.target_item_id());
  const ResourceItem& row = RowOf(item.data_id());
  if (row.addOptionsUtilityID != use.row.id || row.addOptionsUtilityCount < 1 ||
      item.option().weapon_options_size() >= row.optionMaxCount || !AddSubOption(*item.mutable_option(), row)) {
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  }
  Pay(use.me, use.row.id, row.addOptionsUtilityCount);
}

void AddRerollCount(Using& use) {
  TItem& item = OwnedPiece(use.me, use.request.target_item_id());
  Demand(MayAddReroll(use.me, item));
  Pay(use.me, {{use.row.id, RowOf(item.data_id()).addRerollCost}});
  item.mutable_option()->set_reroll_cnt(item.option().reroll_cnt() + 1);
}

const RulesByKind rules{{Tag::UTILITY_REROLL_WEAPON_OPTION, Reroll},
                        {Tag::UTILITY_ADD_WEAPON_OPTIONS, Unlock},
                        {ItemIDs::UTILITY_ADD_REROLL_COUNT, AddRerollCount}};

}  // namespace
