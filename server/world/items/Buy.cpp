#include "data/ResourceManager.h"
#include "net/messages/items/making.pb.h"
#include "rules/Contents.h"
#include "rules/ItemParams.h"
#include "rules/Offers.h"
#include "server/Players.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"

using network::BuyCashItem;

namespace {

BuyCashItem::Result Buy(WorldPlayer& player, const BuyCashItem& request) {
  BuyCashItem::Result result;
  Buying purchase{{player, player.Me(), RowOf(request.item_id()), request, result}};
  if (request.cnt() < 1 || request.cnt() > mostAtOnce) throw Refusal{StatusCode::BAD_REQUEST};
  result.set_item_data_id(purchase.row.id);
  if (!FollowRule(purchase, request.param1())) BuyByTable(purchase);
  CountDeed(purchase.me, {Tag::ACH_BUY_CASH_ITEM, purchase.row.id, request.cnt()});
  return result;
}

// The player's own record of an offer says how often it was taken. One for some days ends after them; who has paid for
// it twice has it twice as long.
void CountPurchase(Account& account, const ResourceItem& offer, int count) {
  for (const OfferLimit& limit : LimitsOf(account, offer, ServerDate())) {
    if (limit.period != Period::EVER) {
      CountIn(limit.period, account, limit.counterID, count);
    } else if (!IsKeptAsItIs(offer)) {
      network::TItem& record = RecordOf(account, limit.counterID);
      record.set_count(record.count() + count);
      if (offer.ContainsTag(Tag::ONCE_PER_DAYS))
        record.set_until_at(std::max(record.until_at(), ServerSeconds()) + uint32_t(DaysOf(offer)) * secondsOfDay);
    }
  }
}

// The money is taken, and a receipt may come days late: it is delivered whatever the row says by then. What goes on
// giving goes by the count. Only what would bring nothing is refused: that receipt stays good, for the next month's
// pass or for the store, which gives back what nobody has confirmed.
void HonourPayment(Buying& purchase) {
  PayingInStore payment{purchase};
  if (purchase.request.cnt() != 1 || !FollowRule(payment)) throw Refusal{StatusCode::NOT_BUYABLE};
  Demand(OpensRewards(purchase.me, purchase.row));
  CountPurchase(purchase.me, purchase.row, 1);
  CountDeed(purchase.me, {Tag::ACH_USE_REAL_MONEY, purchase.row.id, purchase.row.realPrice});
}

// What stands only in rows of the shop that are closed now is not sold, unless it is offered by level.
bool IsInClosedRow(const ResourceItem& offer) {
  if (offer.topPackageMaxLevel > 0 || offer.topPackageMaxWorldLevel > 0 || offer.topPackageMaxRealmLevel > 0)
    return false;
  bool isListed = false;
  for (const ResourceItem* page : ResourceManager::Get().GetItemsByTag(Tag::CLIENT_SHOP)) {
    for (const AddItemGroup& row : page->addItemGroups) {
      if (!row.addItems.Contains(offer.id)) continue;
      if (IsOpen(row, ServerDate())) return false;
      isListed = true;
    }
  }
  return isListed;
}

const Handlers handlers{Buy};

}  // namespace

void BuyByTable(Buying& purchase) {
  PayForPurchase(purchase);
  DeliverPurchase(purchase);
}

void PayForPurchase(Buying& purchase) {
  const ResourceItem& offer = purchase.row;
  const int count = purchase.request.cnt();
  if (!purchase.request.receipt().empty()) return HonourPayment(purchase);
  const Price::Kind kind = PriceOf(offer).kind;
  if (!offer.buyable || offer.type == ItemType::RECIPE || kind == Price::STORE || kind == Price::NONE)
    throw Refusal{StatusCode::NOT_BUYABLE};
  ClaimOffer(purchase.me, offer, count);
  Pay(purchase.me, PriceOf(offer), count);
}

void DeliverPurchase(Buying& purchase) {
  const ResourceItem& offer = purchase.row;
  const int count = purchase.request.cnt();
  if (IsKeptAsItIs(offer)) return purchase.Show(Give(purchase.me, offer.id, count));
  if (!offer.ContainsTag(Tag::SELECTION_SET)) return purchase.Show(Give(purchase.me, offer.addItems, count));
  const AddItem* line = offer.addItems.GetSafe(purchase.request.param1());
  if (!line || !IsFor(purchase.me, *line, ServerDate())) throw Refusal{StatusCode::BAD_REQUEST};
  AddItem chosen = *line;
  chosen.group = 0;
  purchase.Show(Give(purchase.me, std::vector{chosen}, count));
}

void ClaimOffer(Account& account, const ResourceItem& offer, int count) {
  Demand(MayBuy(account, offer, ServerDate(), count));
  if (IsInClosedRow(offer)) throw Refusal{StatusCode::NOT_BUYABLE};
  CountPurchase(account, offer, count);
}

void Pay(Account& account, const Price& price, int count) {
  if (price.kind == Price::CURRENCY) Pay(account, {{price.currencyID, price.amount}}, count);
}
