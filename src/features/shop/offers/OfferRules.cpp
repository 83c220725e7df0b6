#include "features/shop/offers/OfferRules.h"

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "engine/storage/PreferenceStore.h"
#include "net/messages/items.pb.h"
#include "rules/Periods.h"
#include "shell/player/MyPlayer.h"

using namespace std::chrono;

namespace {

const MyPlayer& Me() { return *MyPlayer::Get(); }

void Refuse(OfferState& state, std::string limit) {
  state.buyable = false;
  state.limit = std::move(limit);
}

void CheckCounters(const ResourceItem& row, OfferState& state) {
  const struct {
    Period period;
    int most, firstCounter;
    const char* key;
  } limits[] = {{Period::DAY, row.dailyLimit, ItemIDs::DAILY_BUY_LIMIT_0, "Item_DailyLimit"},
                {Period::WEEK, row.weeklyLimit, ItemIDs::WEEKLY_BUY_LIMIT_0, "Item_WeeklyLimit"},
                {Period::MONTH, row.monthlyLimit, ItemIDs::MONTHLY_BUY_LIMIT_0, "Item_MonthlyLimit"},
                {Period::DAY, row.ContainsTag(Tag::AD_SHOP) ? row.maxCount : 0, 0, "Item_DailyLimit"}};
  for (auto [period, most, firstCounter, key] : limits) {
    if (most < 1) continue;
    const int64_t left = int64_t(most) - CountedIn(period, Me(), Saturate<int>(int64_t(firstCounter) + row.id));
    state.buyable &= left > 0;
    state.limit = L(key, left, most);
  }
  if (IsRecipeOffer(row) && row.maxCount > 1) {
    const int64_t left = row.maxCount - Me().GetItemCount(row.id);
    state.buyable &= left > 0;
    state.limit = L("Item_Limit", left);
  }
}

// True when the player has had it.
bool CheckOnlyOnce(const ResourceItem& row, OfferState& state) {
  const bool isOnce = row.ContainsTag(Tag::ONLY_ONCE) || (IsRecipeOffer(row) && row.maxCount == 1);
  const bool isHad =
      (isOnce && OwnsItem(row.id)) || (row.type == ItemType::EVENT_PASS && Me().GetOrCreateItem(row.id)->param1() == 1);
  if (isOnce || isHad) state.limit = L("Item_OnlyOnce");
  state.buyable &= !isHad;
  return isHad;
}

void CheckLevels(const ResourceItem& row, OfferState& state) {
  const struct {
    int level, min, max;
    const char *tooLow, *tooHigh;
  } windows[] = {
      {Me().Level(), row.minLevel, row.maxLevel, "Item_LevelLimit", "Item_MaxLevelLimit"},
      {Me().WorldLevel(), row.minWorldLevel, row.maxWorldLevel, "Item_WorldLevelLimit", "Item_WorldMaxLevelLimit"},
      {Me().RealmLevel(), row.minRealmLevel, row.maxRealmLevel, "Item_RealmLevelLimit", "Item_RealmMaxLevelLimit"}};
  for (auto [level, min, max, tooLow, tooHigh] : windows) {
    if (level < min) Refuse(state, L(tooLow, Utility::ToMoneyNum(min)));
    if (level > max) Refuse(state, L(tooHigh, Utility::ToMoneyNum(max)));
  }
}

void CheckAchievements(const ResourceItem& row, OfferState& state) {
  if (row.availableAchievementID != 0 && !Me().IsAchievementCompletedOrGotReward(row.availableAchievementID)) {
    const ResourceAchievement* goal = ResourceAchievement::Get(row.availableAchievementID);
    Refuse(state, goal ? L("Item_AchievementLimit", goal->descForLocker, goal->name, goal->desc, goal->completeParam1,
                           goal->completeParam2)
                       : "");
  }
  if (row.disableAchievementID != 0 && Me().IsAchievementCompletedOrGotReward(row.disableAchievementID))
    state.buyable = false;
}

void CheckPossessions(const ResourceItem& row, OfferState& state) {
  if (row.type == ItemType::AVATAR && !OwnsItem(row.parentID)) state.buyable = false;
  const ResourceItem* rival = ResourceItem::Get(row.disableIfOwnedItemID);
  if (std::ranges::any_of(row.dependentItemIDs, OwnsItem))
    state.reason = L("Item_DependentLimit");
  else if (state.buyable && rival && OwnsItem(rival->id))
    state.reason = L("Item_DisableIfOwned", rival->name);
  state.buyable &= state.reason.empty();
  if (row.ContainsTag(Tag::ONCE_PER_DAYS) && OwnsItem(row.id)) {
    state.buyable = false;
    state.availableAt = Me().GetOrCreateItem(row.id)->until_at();
  }
}

double CountdownOf(const Offer& offer) {
  if (offer.resItem->ContainsTag(Tag::BANNER)) return EndOfPeriod(*offer.resItem);
  if (const ItemPtr& own = Me().GetItemByDataID(offer.BuyID())) return own->until_at();
  const ResourceItem* proxy = ResourceItem::Get(offer.BuyID());
  return proxy && proxy->untilAt ? Utility::ToSeconds(*proxy->untilAt) : 0;
}

std::string Requirement(const ResourceItem& row, int level, int worldLevel, int realmLevel) {
  if (level < row.minLevel) return L("Purchase_MinLevel", row.minLevel);
  if (worldLevel < row.minWorldLevel) return L("Purchase_MinWorldLevel", row.minWorldLevel);
  return realmLevel < row.minRealmLevel ? L("Purchase_MinRealmLevel", row.minRealmLevel) : "";
}

std::string AdvertDayKey(const ResourceItem& row) { return Utility::SFormat("AD_SHOP_DATE_{0}", row.id); }
std::string AdvertCountKey(const ResourceItem& row) { return Utility::SFormat("AD_SHOP_{0}", row.id); }

}  // namespace

int Offer::BuyID() const { return buyProxyDataID != 0 ? buyProxyDataID : resItem->id; }

Offer Offer::WithPrices() const {
  if (price >= 0 || cashPrice >= 0 || rozurPrice >= 0) return *this;
  return {resItem, count, buyProxyDataID, resItem->price, resItem->cashPrice, resItem->rozurPrice, buyable};
}

OfferState JudgeOffer(const Offer& offer) {
  if (!offer.resItem || !MyPlayer::Get()) return {.buyable = false};
  const ResourceItem& row = *offer.resItem;
  OfferState state{.buyable = offer.buyable, .untilAt = CountdownOf(offer)};
  CheckCounters(row, state);
  const bool isHad = CheckOnlyOnce(row, state);
  const network::TItem& patron = *Me().GetOrCreateItem(ItemIDs::VIP_POINT);
  if (std::max(patron.level(), patron.param2()) < row.minVIPPointLevel)
    Refuse(state, L("Item_VIPLimit", row.minVIPPointLevel));
  if (!isHad && row.type != ItemType::SEASON_PASS && row.type != ItemType::EVENT_PASS) CheckLevels(row, state);
  CheckAchievements(row, state);
  CheckPossessions(row, state);
  return state;
}

bool IsOnSale(const ResourceItem& row) { return row.buyable && row.visible && Utility::CheckStartUntilAt(row); }

bool IsNewOffer(const ResourceItem& row) {
  const days lasting{GameData::Get().GetInt("NewShopItemDurationDay", 0)};
  return row.ContainsTag(Tag::NEW_SHOP_ITEM) || (row.startAt && *row.startAt + lasting > worldClock.Date());
}

bool IsRecipeOffer(const ResourceItem& row) {
  return row.type == ItemType::RECIPE && !row.materialItems.empty() && row.materialItems[0].count > 0;
}

bool OwnsItem(int dataID) {
  const ItemPtr& item = Me().GetItemByDataID(dataID);
  return item && GetItemCount(*item) > 0;
}

int LeftToday(const ResourceItem& row) {
  const int counterID = Saturate<int>(int64_t(ItemIDs::DAILY_BUY_LIMIT_0) + row.id);
  return Saturate<int>(int64_t(row.dailyLimit) - CountedIn(Period::DAY, Me(), counterID));
}

int AdvertsWatchedToday(const ResourceItem& row) {
  if (!row.ContainsTag(Tag::CLIENT_ITEM)) return CountedIn(Period::DAY, Me(), row.id);
  return Preferences().GetInt(AdvertDayKey(row)) == DateManager::GetTodayDate()
             ? int(Preferences().GetInt(AdvertCountKey(row)))
             : 0;
}

void CountLocalAdvert(const ResourceItem& row) {
  Preferences().SetInt(AdvertCountKey(row), AdvertsWatchedToday(row) + 1);
  Preferences().SetInt(AdvertDayKey(row), DateManager::GetTodayDate());
  Preferences().Flush();
}

std::string GetRequirementText(const ResourceItem& row) { return Requirement(row, 0, 0, 0); }

std::string GetUnmetRequirementText(const ResourceItem& row) {
  return Requirement(row, Me().Level(), Me().WorldLevel(), Me().RealmLevel());
}

double NextMidnight() { return Utility::ToSeconds(floor<days>(worldClock.Date()) + days(1)); }
double NextMonday() { return Utility::ToSeconds(DateManager::StartOfWeek(worldClock.Date()) + weeks(1)); }

double EndOfPeriod(const ResourceItem& row) {
  if (row.ContainsTag(Tag::DAILY)) return NextMidnight();
  if (row.ContainsTag(Tag::WEEKLY)) return NextMonday();
  return row.ContainsTag(Tag::MONTHLY) ? Utility::ToSeconds(DateManager::StartOfNextMonth(worldClock.Date())) : 0;
}

double EndOf(const ResourceItem& row) { return row.untilAt ? Utility::ToSeconds(*row.untilAt) : EndOfPeriod(row); }
