// Another candidate for a crafted weapon that is under review: drawn, and when the draws are used up, chosen.
#include "core/ItemIDs.h"
#include "rules/Dice.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"

namespace {

void ChangeCandidate(Buying& purchase) {
  network::TItem& item = OwnedItem(purchase.me, purchase.request.param1());
  const ResourceItem& row = purchase.row;
  if (item.data_id() != row.id || item.count() < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  if (item.until_at() != 0 && item.until_at() <= ServerSeconds())
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_WeaponInfo_UnderReviewOver"};
  const bool hasDraws = item.param3() < row.rerollLimit.Get(1);
  if (hasDraws == purchase.request.has_param2()) throw Refusal{StatusCode::BAD_REQUEST};
  auto weight = [&](const AddItemGroup& group) { return group.id == item.param1() ? 0 : group.percent; };
  const AddItemGroup* next =
      hasDraws ? Dice::Pick(row.addItemGroups, weight) : row.addItemGroups.Find(purchase.request.param2());
  if (!next || next->id == item.param1()) throw Refusal{StatusCode::BAD_REQUEST};
  Pay(purchase.me, {{ItemIDs::RUBY, item.param2()}});
  item.set_param1(next->id);
  if (hasDraws) item.set_param3(item.param3() + 1);
}

const RulesByKind rules{{Tag::REROLL_GACHA, ChangeCandidate}};

}  // namespace
