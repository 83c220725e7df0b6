#include "server/world/inventory/Review.h"

#include "net/records/Parameters.h"
#include "rules/Dice.h"
#include "rules/ItemParams.h"
#include "server/world/items/Requests.h"

using network::TItem;

void DrawCandidate(TItem& underReview) {
  auto* drawn = Dice::Pick(RowOf(underReview.data_id()).addItemGroups, [](auto& group) { return group.percent; });
  if (!drawn) throw Refusal{StatusCode::INVALID_ITEM_DATA};
  CandidateID.Set(underReview, drawn->id);
}

namespace {

const AddItems& CandidateOf(const TItem& underReview) {
  const AddItemGroup* group = RowOf(underReview.data_id()).AddItemGroupsByID(CandidateID(underReview));
  if (!group || group->addItems.Count() == 0) throw Refusal{StatusCode::INVALID_ITEM_DATA};
  return group->addItems;
}

void BeginReview(Making& making) {
  DrawCandidate(making.item);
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
