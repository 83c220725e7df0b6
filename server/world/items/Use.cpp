#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items/using.pb.h"
#include "server/Players.h"
#include "server/world/items/Requests.h"

using network::TItem;
using network::UseCashItem;

TItem& Using::Owned() const {
  if (!item || (GetItemCount(*item) < 1 && item->level() < 1)) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  return *item;
}

static const ResourceItem& CouponOf(std::string code) {
  for (char& c : code) c = char(std::toupper(static_cast<unsigned char>(c)));
  auto& coupons = ResourceManager::Get().GetItemsByType(ItemType::COUPON);
  auto found = std::ranges::find(coupons, code, &ResourceItem::code);
  if (found == coupons.end()) throw Refusal{StatusCode::UNAVAILABLE_COUPON};
  return **found;
}

static UseCashItem::Result UseItem(WorldPlayer& player, const UseCashItem& request) {
  Account& me = player.Me();
  if (request.cnt() < 0) throw Refusal{StatusCode::BAD_REQUEST};
  TItem* item = request.item_id() ? &OwnedItem(me, request.item_id()) : nullptr;
  const ResourceItem& row = item                     ? RowOf(item->data_id())
                            : request.code().empty() ? RowOf(request.item_data_id())
                                                     : CouponOf(request.code());
  UseCashItem::Result result;
  Using use{{player, me, row, request, result}, item ? item : me.FindItemByDataID(row.id)};
  if (!FollowRule(use, request.param1())) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  return result;
}

const Handlers handlers{UseItem};
