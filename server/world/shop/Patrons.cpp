// What goes on after a purchase: the levels of patrons, packages that give by level or by day, and offers for a while.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"
#include "server/model/Goals.h"
#include "server/model/Mail.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

constexpr ItemParameter PaymentsServed{2};  // by the steps of a package that were sent

const ResourceManager& Tables() { return ResourceManager::Get(); }

void Post(Account& account, const char* text, const AddItems& lines, int times = 1) {
  const Gifts gifts = Draw(account, lines.Values(), times);
  SendMail(account, {.text = text, .gifts = {gifts.begin(), gifts.end()}});
}

TItem& PatronOf(Account& account) {
  TItem& own = RecordOf(account, ItemIDs::VIP_POINT);
  own.set_level(std::max(own.level(), 1));
  DailyGiftLevel.Set(own, own.level());
  return own;
}

void AddPoints(Giving& giving) {
  const ResourceItem& row = giving.row;
  TItem& own = PatronOf(giving.me);
  int64_t exp = own.exp() + giving.count;
  while (own.level() < row.maxLevel && row.requiredEXP.Get(own.level()) > 0 &&
         exp >= row.requiredEXP.Get(own.level())) {
    exp -= row.requiredEXP.Get(own.level());
    own.set_level(own.level() + 1);
    for (const AddItemGroup& reward : row.addItemGroups) {
      if (reward.level == own.level()) Post(giving.me, "Mail_PatronLevel", reward.addItems);
    }
  }
  PatronOf(giving.me).set_exp(Saturate<int>(exp));
  *giving.given.Add() = giving.gift;
}

void SendShare(Account& account, const ResourceItem& package) {
  if (!package.addItemGroups.empty()) Post(account, "Mail_DailyPackage", package.addItemGroups[0].addItems);
}

void SendDailyGifts(Account& account, const NewDay&) {
  if (const ResourceItem* patrons = ResourceItem::Get(ItemIDs::VIP_POINT)) {
    const int gift = patrons->resetRewardItemID.Get(PatronOf(account).level());
    if (gift != 0) SendMail(account, {.text = "Mail_PatronGift", .gifts = {GiftOf(gift)}});
  }
  for (const ResourceItem* package : Tables().GetItemsByTag(Tag::DAILY_REWARDS_PACKAGE)) {
    if (CountOf(account, package->id) > 0) SendShare(account, *package);
  }
}

// A package ends at the hour at which it was bought. Who comes later on that day gets the last share all the same.
void SendLastShare(Account& account, const TItem& ended) {
  const ResourceItem* package = GetData(ended);
  const uint32_t today = ServerSeconds() / secondsOfDay;
  const bool hasSeenToday = account.Kept<network::TCalendar>().day() == int(today);
  if (package && package->ContainsTag(Tag::DAILY_REWARDS_PACKAGE) && ended.until_at() / secondsOfDay == today &&
      !hasSeenToday)
    SendShare(account, *package);
}

// Who has paid for it twice gets each step twice, also those that have come already.
void SendReachedSteps(Account& account) {
  auto& known = account.Player().public_();
  for (const ResourceItem* package : Tables().GetItemsByTag(Tag::LEVEL_PACKAGE)) {
    TItem* own = account.FindItemByDataID(package->id);
    if (!own || own->count() < 1) continue;
    const int payments = own->count(), unserved = payments - std::max(PaymentsServed(*own), 1);
    for (int bit = 1; const AddItemGroup& step : package->addItemGroups | std::views::take(30)) {
      const int times = StepsSent(*own) & bit ? unserved : payments;
      if (times > 0 && known.level() >= step.level && known.world_level() >= step.worldLevel &&
          known.realm_level() >= step.realmLevel) {
        StepsSent.Set(*own, StepsSent(*own) | bit);
        Post(account, "Mail_LevelPackage", step.addItems, times);
      }
      bit <<= 1;
    }
    PaymentsServed.Set(*own, payments);
  }
}

void BeginOffers(Account& account) {
  for (const ResourceAchievement* offer : Tables().GetAchievementsByTag(Tag::ACH_RECOMMEND_SHOP_ITEM)) {
    if (StateOfGoal(account, offer->id) != GoalState::DISABLED || account.Player().public_().level() < offer->minLevel)
      continue;
    RestartGoal(account, *offer);
    AchievementOf(account, offer->id).set_until_at(ServerSeconds() + Saturate<uint32_t>(offer->timeLimitSeconds));
  }
}

void EndOffers(Account& account, const Deed& purchase) {
  for (const ResourceAchievement* offer : Tables().GetAchievementsByTag(Tag::ACH_RECOMMEND_SHOP_ITEM)) {
    if (offer->completeParam1 == purchase.what) AchievementOf(account, offer->id).set_state(GoalState::GOT_REWARD);
  }
}

// So that the client's red dot knows of them
void BeginAdvertCounters(Account& account) {
  for (const ResourceItem* offer : Tables().GetItemsByTag(Tag::AD_SHOP)) {
    if (offer->maxCount > 0) RecordOf(account, offer->id);
  }
}

const RulesByKind rules{{ItemIDs::VIP_POINT, AddPoints}};
const OnNewDay onNewDay{SendDailyGifts};
const OnExpired onExpired{SendLastShare};
const OnSignIn onSignIn{BeginAdvertCounters};
const OnEverySecond steps{SendReachedSteps}, offers{BeginOffers};
const DeedListeners listeners{{Tag::ACH_BUY_CASH_ITEM, EndOffers}};

const Prepared veteran("veteran", [](Account& account) {
  Give(account, ItemIDs::VIP_POINT, 60);
  Give(account, ItemIDs::VIP_MILEAGE, 60);
});

}  // namespace
