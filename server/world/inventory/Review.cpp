// A crafted weapon waits for its owner's yes as an item tagged REROLL_GACHA, which names what it will give: a group of
// its row, drawn by their Percent.
#include "net/records/Parameters.h"
#include "rules/Dice.h"
#include "rules/ItemParams.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

const AddItems& CandidateOf(const TItem& underReview) {
  const AddItemGroup* group = RowOf(underReview.data_id()).AddItemGroupsByID(CandidateID(underReview));
  if (!group || group->addItems.Count() == 0) throw Refusal{StatusCode::INVALID_ITEM_DATA};
  return group->addItems;
}

void BeginReview(NewItem& making) {
  auto* drawn = Dice::Pick(making.row.addItemGroups, [](auto& group) { return group.percent; });
  if (!drawn) throw Refusal{StatusCode::INVALID_ITEM_DATA};
  CandidateID.Set(making.item, drawn->id);
  CandidatePrice.Set(making.item, RerollPrice(making.row));
}

void Accept(Using& use) {
  Remove(use.me, use.Owned());
  use.Show(Give(use.me, CandidateOf(*use.item)));
}

bool IsUnderReview(int dataID) { return RowOf(dataID).ContainsTag(Tag::REROLL_GACHA); }

bool MakesCandidates(const ResourceItem& recipe) {
  return recipe.addItems.Count() > 0 && IsUnderReview(recipe.addItems.GetSafe(0)->id);
}

// The player is shown the weapons, not their wrapping.
void CraftCandidates(Crafting& craft) {
  CraftByTable(craft);
  for (TItem& shown : *craft.result.mutable_add_items()) {
    if (IsUnderReview(shown.data_id())) shown = GiftOf(CandidateOf(shown).GetSafe(0)->id);
  }
}

const RulesByKind rules{
    {Tag::REROLL_GACHA, BeginReview}, {Tag::REROLL_GACHA, Accept}, {MakesCandidates, CraftCandidates}};

}  // namespace
