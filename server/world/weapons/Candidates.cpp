// Another candidate for a crafted weapon that is under review: drawn, and when the draws are used up, chosen.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/records/Parameters.h"
#include "rules/Dice.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"

static void ChangeCandidate(Buying& purchase) {
  network::TItem& item = OwnedItem(purchase.me, purchase.request.param1());
  const ResourceItem& row = purchase.row;
  if (item.data_id() != row.id || item.count() < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  if (item.until_at() != 0 && item.until_at() <= ServerSeconds())
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_WeaponInfo_UnderReviewOver"};
  const bool hasDraws = CandidatesDrawn(item) < row.rerollLimit.Get(1);
  if (hasDraws == purchase.request.has_param2()) throw Refusal{StatusCode::BAD_REQUEST};
  auto weight = [&](const AddItemGroup& group) { return group.id == CandidateID(item) ? 0 : group.percent; };
  const AddItemGroup* next =
      hasDraws ? Dice::Pick(row.addItemGroups, weight) : row.AddItemGroupsByID(purchase.request.param2());
  if (!next || next->id == CandidateID(item)) throw Refusal{StatusCode::BAD_REQUEST};
  Pay(purchase.me, {{ItemIDs::RUBY, CandidatePrice(item)}});
  CandidateID.Set(item, next->id);
  if (hasDraws) CandidatesDrawn.Set(item, CandidatesDrawn(item) + 1);
}

const RulesByKind rules{{Tag::REROLL_GACHA, ChangeCandidate}};
