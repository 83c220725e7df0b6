/*
 * Judges offers against the player's state and the server clock: whether one can be bought, what
 * stands in the way, which limit applies and when it ends. JudgeOffer gathers this into the
 * OfferState that a cell draws, while the smaller functions answer single questions for other
 * callers. The player is read through Me(), which needs an existing MyPlayer; JudgeOffer checks
 * for one first. Advert counts of CLIENT_ITEM rows live in the preferences, written by
 * CountLocalAdvert and read by AdvertsWatchedToday.
 */
#include "features/shop/offers/OfferRules.h"

#include "core/DateManager.h"
#include "core/YearlyDates.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/storage/PreferenceStore.h"
#include "net/messages/items.pb.h"
#include "rules/Contents.h"
#include "rules/Periods.h"
#include "shell/player/MyPlayer.h"

using namespace std::chrono;

namespace {

const MyPlayer& Me() { return *MyPlayer::Get(); }

// A banner counts down to the end of its period, or to its own end if it has none. For other
// offers the player's own item comes before the table row.
ServerMoment CountdownOf(const Offer& offer) {
  const ResourceItem& row = *offer.resItem;
  if (row.ContainsTag(Tag::BANNER)) {
    const ServerMoment end = EndOfPeriod(row);
    return end ? end : EndOf(row);
  }
  if (const ItemPtr& own = Me().GetItemByDataID(offer.BuyID())) return {worldClock, own->until_at()};
  const ResourceItem* proxy = ResourceItem::Get(offer.BuyID());
  return proxy ? EndOf(*proxy) : ServerMoment();
}

// Returns the first requirement that is not met, or "" when all are. With minLevel 30 and
// minWorldLevel 2, a player of level 35 and world level 1 gets the world level text. Zeros for the
// player, as in GetRequirementText, give the first minimum above 0.
std::string Requirement(const ResourceItem& row, int level, int worldLevel, int realmLevel) {
  if (level < row.minLevel) return L("Purchase_MinLevel", row.minLevel);
  if (worldLevel < row.minWorldLevel) return L("Purchase_MinWorldLevel", row.minWorldLevel);
  return realmLevel < row.minRealmLevel ? L("Purchase_MinRealmLevel", row.minRealmLevel) : "";
}

std::string AdvertDayKey(const ResourceItem& row) {
  // The player's ID is part of the key, so accounts on one device are counted apart.
  return Utility::SFormat("AD_SHOP_DATE_{0}_{1}", row.id, Me().ID());
}
std::string AdvertCountKey(const ResourceItem& row) { return Utility::SFormat("AD_SHOP_{0}_{1}", row.id, Me().ID()); }

}  // namespace

int Offer::BuyID() const { return buyProxyDataID != 0 ? buyProxyDataID : resItem->id; }

// Fills in the row's prices only if none were given, so special prices survive and a second call
// changes nothing.
Offer Offer::WithPrices() const {
  Offer offer = *this;
  if (resItem && monies == Monies())
    offer.monies = {.price = resItem->price, .cashPrice = resItem->cashPrice, .rozurPrice = resItem->rozurPrice};
  return offer;
}

OfferState JudgeOffer(const Offer& offer) {
  if (!offer.resItem || !MyPlayer::Get()) return {.buyable = false};
  const ResourceItem& row = *offer.resItem;
  const Verdict verdict = IsForSaleTo(Me(), row, worldClock.ServerDateTime()), rest = HasNothingInstead(Me(), row);
  OfferState state{.buyable = offer.buyable && verdict && rest, .untilAt = CountdownOf(offer)};
  for (const OfferLimit& limit : LimitsOf(Me(), row, worldClock.ServerDateTime())) {
    if (*limit.textKey) state.limit = L(limit.textKey, limit.left, limit.most);  // the last one, whichever is used up
  }
  // Has to follow the loop: a refusal that is not about a limit replaces the limit text.
  if (!verdict.textKey.empty() && !verdict.isLimit) state.limit = TextOf(verdict);
  if ((offer.buyable && verdict) || OwnsWhatBarsIt(Me(), row)) state.reason = TextOf(rest);
  if (row.ContainsTag(Tag::ONCE_PER_DAYS) && OwnsItem(row.id))
    state.availableAt = {worldClock, Me().GetOrCreateItem(row.id)->until_at()};
  return state;
}

bool IsOnSale(const ResourceItem& row) { return row.buyable && row.visible && Utility::CheckStartUntilAt(row); }

bool IsNewOffer(const ResourceItem& row) {
  const DateTime now = worldClock.ServerDateTime(),
                 notBefore = now - days(GameData::Get().GetInt("NewShopItemDurationDay", 0));
  const DateTime start = row.startAt ? Utility::NextOf(*row.startAt, notBefore) : notBefore;
  // The start must lie within the last so many days. With 7 days on the 20th, a start on the 15th
  // is new and one exactly at the edge is not. A row without a start sits on that edge, so only
  // the tag makes it new.
  return row.ContainsTag(Tag::NEW_SHOP_ITEM) || (start > notBefore && start <= now);
}

bool OwnsItem(int dataID) {
  const ItemPtr& item = Me().GetItemByDataID(dataID);
  // An item may be on record with a count of 0, which is not owning it.
  return item && GetItemCount(*item) > 0;
}

bool IsForMe(const AddItem& line) { return IsFor(Me(), line, worldClock.ServerDateTime()); }

Allowance PurchasesToday(const ResourceItem& row) { return PurchasesToday(Me(), row, worldClock.ServerDateTime()); }

int AdvertsWatchedToday(const ResourceItem& row) {
  if (!row.ContainsTag(Tag::CLIENT_ITEM)) return CountedIn(Period::DAY, Me(), row.id, worldClock.ServerDateTime());
  // A count from another day reads as 0, so nothing has to be reset at midnight.
  return Preferences().GetInt(AdvertDayKey(row)) == DateManager::GetTodayDate()
             ? int(Preferences().GetInt(AdvertCountKey(row)))
             : 0;
}

void CountLocalAdvert(const ResourceItem& row) {
  // The count is written before the day. The other way round, yesterday's 5 would pass as today's
  // and become 6 instead of 1.
  Preferences().SetInt(AdvertCountKey(row), AdvertsWatchedToday(row) + 1);
  Preferences().SetInt(AdvertDayKey(row), DateManager::GetTodayDate());
  Preferences().Flush();
}

std::string GetRequirementText(const ResourceItem& row) { return Requirement(row, 0, 0, 0); }

std::string GetUnmetRequirementText(const ResourceItem& row) {
  return Requirement(row, Me().Level(), Me().WorldLevel(), Me().RealmLevel());
}

// Exactly at midnight this gives the following one, a full day ahead.
ServerMoment NextMidnight() { return {worldClock, floor<days>(worldClock.ServerDateTime()) + days(1)}; }
ServerMoment NextMonday() { return {worldClock, DateManager::StartOfWeek(worldClock.ServerDateTime()) + weeks(1)}; }

const ResourceItem* FindOfferOf(const ResourceItem& thing, Tag shelf) {
  for (const ResourceItem* offer : ResourceManager::Get().GetItemsByTag(shelf)) {
    if (offer->visible && Utility::CheckStartUntilAt(*offer) && offer->addItems.Contains(thing.id)) return offer;
  }
  return nullptr;
}

// Rows without a period tag give an unset moment, on which CountdownOf falls back to EndOf.
ServerMoment EndOfPeriod(const ResourceItem& row) {
  if (row.ContainsTag(Tag::DAILY)) return NextMidnight();
  if (row.ContainsTag(Tag::WEEKLY)) return NextMonday();
  if (!row.ContainsTag(Tag::MONTHLY)) return {};
  return {worldClock, DateManager::StartOfNextMonth(worldClock.ServerDateTime())};
}

ServerMoment EndOf(const ResourceItem& row) {
  if (!row.untilAt) return {};
  return {worldClock, Utility::EndOf(row.startAt, *row.untilAt, worldClock.ServerDateTime())};
}
