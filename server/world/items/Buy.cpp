#include "core/ItemIDs.h"
#include "server/Players.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"

using network::BuyCashItem;

namespace {

constexpr struct {
  int ItemPrices::* limit;
  Period period;
  int firstCounter;
  const char* refusal;
} limits[] = {{&ItemPrices::dailyLimit, Period::DAY, ItemIDs::DAILY_BUY_LIMIT_0, "Refusal_DailyLimit"},
              {&ItemPrices::weeklyLimit, Period::WEEK, ItemIDs::WEEKLY_BUY_LIMIT_0, "Refusal_WeeklyLimit"},
              {&ItemPrices::monthlyLimit, Period::MONTH, ItemIDs::MONTHLY_BUY_LIMIT_0, "Refusal_MonthlyLimit"}};

// Of these the first that is set counts, also when it is 0.
constexpr std::pair<int ItemPrices::*, int> tokenPrices[] = {
    {&ItemPrices::spawnTicketPrice, ItemIDs::SPAWN_TICKET},
    {&ItemPrices::spawnPetTicketPrice, ItemIDs::SPAWN_PET_TICKET},
    {&ItemPrices::silkPrice, ItemIDs::SILK},
    {&ItemPrices::rankHonorPrice, ItemIDs::RANK_HONOR_TOKEN},
    {&ItemPrices::mileagePrice, ItemIDs::VIP_MILEAGE},
    {&ItemPrices::clanPrice, ItemIDs::CLAN_TOKEN},
    {&ItemPrices::spawnRelicTicketPrice, ItemIDs::SPAWN_RELIC_TICKET},
    {&ItemPrices::worldCoinPrice, ItemIDs::WORLD_COIN}};

// A box is bought as a box. `maxLevel` is then that of the thing, not of who buys it.
bool IsKeptAsItIs(const ResourceItem& offer) {
  return offer.addItems.Count() == 0 ||
         (offer.ContainsTag(Tag::INVENTORY_ITEM) && !offer.ContainsTag(Tag::USE_IMMEDIATE));
}

void CheckWhoMay(Account& account, const ResourceItem& offer) {
  auto& known = account.Player().public_();
  const network::TItem* patron = account.FindItemByDataID(ItemIDs::VIP_POINT);
  if (known.level() < offer.minLevel || known.world_level() < offer.minWorldLevel ||
      known.realm_level() < offer.minRealmLevel ||
      (patron ? std::max(patron->level(), patron->param2()) : 0) < offer.minVIPPointLevel) {
    throw Refusal{StatusCode::NOT_ENOUGH_LEVEL};
  }
  auto owns = [&](int dataID) { return dataID != 0 && CountOf(account, dataID) > 0; };
  if (!IsRunning(offer.startAt, offer.untilAt) || (!IsKeptAsItIs(offer) && known.level() > offer.maxLevel) ||
      known.world_level() > offer.maxWorldLevel || known.realm_level() > offer.maxRealmLevel ||
      (offer.availableAchievementID && !HasAchieved(account, offer.availableAchievementID)) ||
      (offer.disableAchievementID && HasAchieved(account, offer.disableAchievementID)) ||
      owns(offer.disableIfOwnedItemID) || std::ranges::any_of(offer.dependentItemIDs, owns)) {
    throw Refusal{StatusCode::NOT_BUYABLE};
  }
}

void CountWithin(Account& account, Period period, int counterID, int count, int limit, const Refusal& refusal) {
  if (limit < 1) return;
  if (count > limit - CountedIn(period, account, counterID)) throw refusal;
  CountIn(period, account, counterID, count);
}

// The player's own record of an offer says how often it was taken. One for some days ends after `param1` of them.
void CountForGood(Account& account, const ResourceItem& offer, int count) {
  bool isForDays = offer.ContainsTag(Tag::ONCE_PER_DAYS);
  int most = isForDays || offer.ContainsTag(Tag::ONLY_ONCE) ? 1 : offer.maxCount;
  if (most < 1 || offer.ContainsTag(Tag::AD_SHOP)) return;
  if (count > most - CountOf(account, offer.id)) throw Refusal{StatusCode::NOT_BUYABLE, "Refusal_Limit"};
  if (IsKeptAsItIs(offer)) return;
  network::TItem& record = RecordOf(account, offer.id);
  record.set_count(record.count() + count);
  if (isForDays) record.set_until_at(ServerSeconds() + uint32_t(std::max(offer.param1.Get(1), 1.0f) * 24 * 60 * 60));
}

BuyCashItem::Result Buy(WorldPlayer& player, const BuyCashItem& request) {
  BuyCashItem::Result result;
  Buying purchase{{player, player.Me(), RowOf(request.item_id()), request, result}};
  if (request.cnt() < 1 || request.cnt() > mostAtOnce) throw Refusal{StatusCode::BAD_REQUEST};
  result.set_item_data_id(purchase.row.id);
  if (!FollowRule(purchase, request.param1())) BuyByTable(purchase);
  CountDeed(purchase.me, {Tag::ACH_BUY_CASH_ITEM, purchase.row.id, request.cnt()});
  return result;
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
  if (!offer.buyable || offer.type == ItemType::RECIPE) throw Refusal{StatusCode::NOT_BUYABLE};
  if (offer.realPrice < 0) {
    ClaimOffer(purchase.me, offer, count);
    return Pay(purchase.me, PriceOf(offer), count);
  }
  PayingInStore payment{purchase};
  if (count != 1 || !FollowRule(payment)) throw Refusal{StatusCode::NOT_BUYABLE};
  try {
    ClaimOffer(purchase.me, offer, count);
  } catch (const Refusal&) {  // the money is taken, and a receipt may come days late: it is delivered all the same
  }
  CountDeed(purchase.me, {Tag::ACH_USE_REAL_MONEY, offer.id, offer.realPrice});
}

void DeliverPurchase(Buying& purchase) {
  const ResourceItem& offer = purchase.row;
  const int count = purchase.request.cnt();
  if (IsKeptAsItIs(offer)) return purchase.Show(Give(purchase.me, offer.id, count));
  if (!offer.ContainsTag(Tag::SELECTION_SET)) return purchase.Show(Give(purchase.me, offer.addItems, count));
  const AddItem* line = offer.addItems.GetSafe(purchase.request.param1());
  if (!line) throw Refusal{StatusCode::BAD_REQUEST};
  AddItem chosen = *line;
  chosen.group = 0;
  purchase.Show(Give(purchase.me, std::vector{chosen}, count));
}

void ClaimOffer(Account& account, const ResourceItem& offer, int count) {
  CheckWhoMay(account, offer);
  for (auto& [limit, period, firstCounter, refusal] : limits) {
    CountWithin(account, period, firstCounter + offer.id, count, offer.*limit,
                {StatusCode::NOT_TODAY_ANYMORE, refusal});
  }
  if (offer.ContainsTag(Tag::AD_SHOP)) {
    CountWithin(account, Period::DAY, offer.id, count, offer.maxCount, {StatusCode::AD_SHOP_LIMIT_EXCEED});
  }
  CountForGood(account, offer, count);
}

Bill PriceOf(const ResourceItem& offer) {
  for (auto [price, currency] : tokenPrices) {
    if (offer.*price >= 0) return {{currency, offer.*price}};
  }
  if (offer.cashPrice > 0) return {{ItemIDs::RUBY, offer.cashPrice}};
  if (offer.price > 0) return {{ItemIDs::COIN, offer.price}};
  return {{ItemIDs::ROZUR, offer.rozurPrice}};
}
