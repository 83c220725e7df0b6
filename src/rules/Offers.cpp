#include "rules/Offers.h"

#include <algorithm>
#include <climits>
#include <ranges>

#include "core/Constants.h"
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Goals.h"
#include "rules/Items.h"
#include "rules/Owner.h"
#include "rules/Passes.h"

namespace {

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

bool Owns(const Owner& owner, int dataID) { return dataID != 0 && AmountOf(owner, dataID) > 0; }

// In the words of the last window that is missed. `maxLevel` may be the thing's own, and not that of who buys it.
Verdict IsOfLevel(const Owner& owner, const ResourceItem& offer) {
  if (IsPass(offer)) return {};
  auto& known = owner.PlayerRecord().public_();
  const struct {
    int level, min, max;
    const char *tooLow, *tooHigh;
  } windows[] = {{known.realm_level(), offer.minRealmLevel, offer.maxRealmLevel, "Item_RealmLevelLimit",
                  "Item_RealmMaxLevelLimit"},
                 {known.world_level(), offer.minWorldLevel, offer.maxWorldLevel, "Item_WorldLevelLimit",
                  "Item_WorldMaxLevelLimit"},
                 {known.level(), offer.minLevel, IsKeptAsItIs(offer) ? INT_MAX : offer.maxLevel, "Item_LevelLimit",
                  "Item_MaxLevelLimit"}};
  for (auto [level, min, max, tooLow, tooHigh] : windows) {
    if (level > max) return {StatusCode::NOT_BUYABLE, tooHigh, {max}};
    if (level < min) return {StatusCode::NOT_ENOUGH_LEVEL, tooLow, {min}};
  }
  return {};
}

Verdict HasGoalFor(const Owner& owner, const ResourceItem& offer) {
  if (offer.availableAchievementID == 0 || HasAchieved(owner, offer.availableAchievementID)) return {};
  const ResourceAchievement* goal = ResourceAchievement::Get(offer.availableAchievementID);
  return {StatusCode::NOT_BUYABLE, goal ? L("Item_AchievementLimit", goal->descForLocker, goal->name, goal->desc,
                                            goal->completeParam1, goal->completeParam2)
                                        : ""};
}

// The further tracks of a pass open and end with it.
Verdict IsPassOpen(const Owner& owner, const ResourceItem& offer, DateTime now) {
  const ResourceItem* pass = IsPass(offer) ? &offer : ResourceItem::Get(offer.parentID);
  if (!pass || !(IsPass(*pass) || pass->ContainsTag(Tag::GAME_PASS))) return {};
  if (!Utility::IsWithinDates(*pass, now)) return {StatusCode::NOT_BUYABLE, "Item_PassClosed"};
  return HasGoalFor(owner, *pass);
}

bool IsOpenTrack(const Owner& owner, const ResourceItem& offer) {
  const PaidTrack track = TrackOf(offer);
  const network::TItem* own = track.pass ? owner.ItemRecord(track.pass->id) : nullptr;
  return own && HasTrack(*own, track.number);
}

// The permit for a road opens rewards. Once all of them are taken there is nothing left to pay for.
Verdict HasRewardsLeft(const Owner& owner, const ResourceItem& offer) {
  const ResourceItem* road = ResourceItem::Get(offer.parentID);
  if (!road || !road->ContainsTag(Tag::GAME_PASS_WORKS_ONLY_ACH) || road->ContainsTag(Tag::GAME_PASS_DAILY)) return {};
  auto isTaken = [&](int goalID) { return IsRewarded(owner, goalID); };
  for (auto [track, permitID] : road->targetItemID.Entries()) {
    const ResourceItem* permit = offer.addItems.Contains(permitID) ? ResourceItem::Get(permitID) : nullptr;
    if (permit && std::ranges::all_of(permit->achievementIDs, isTaken))
      return {StatusCode::NOT_BUYABLE, "Item_AllTaken"};
  }
  return {};
}

// What makes a whole clan's wishes count for more would burn away in vain.
Verdict HasClanFor(const Owner& owner, const ResourceItem& offer) {
  auto isForClan = [](const AddItem& line) {
    const ResourceItem* row = ResourceItem::Get(line.id);
    return row && row->ContainsTag(Tag::CLAN);
  };
  const bool isInVain = owner.PlayerRecord().public_().clan_id() == 0 && offer.addItems.Count() > 0 &&
                        std::ranges::all_of(offer.addItems.Values(), isForClan);
  return isInVain ? Verdict{StatusCode::NOT_JOINED_CLAN, "Popup_Ranking_NoClan"} : Verdict();
}

// What comes on top of the most that one can have would be lost.
bool IsAtMost(const Owner& owner, const AddItem& line) {
  const int id = ToPlainCurrency(line.id).dataID;
  const ResourceItem* row = ResourceItem::Get(id);
  if (id == ItemIDs::COIN || id == ItemIDs::RUBY || id == ItemIDs::CLAN_TOKEN)
    return AmountOf(owner, id) >= Constants::MAX_GAME_MONEY;
  const bool isPiled = row && (row->type == ItemType::MATERIAL || row->type == ItemType::POTION);
  return isPiled && AmountOf(owner, id) >= (row->maxCount > 0 ? row->maxCount : Constants::MAX_ITEM_COUNT);
}

bool BringsNothing(const Owner& owner, const ResourceItem& offer) {
  return offer.addItems.Count() > 0 &&
         std::ranges::all_of(offer.addItems.Values(), [&](const AddItem& line) { return IsAtMost(owner, line); });
}

// A look is had once.
bool IsLookOf(const Owner& owner, const ResourceItem& offer) {
  if (!offer.ContainsTag(Tag::SKIN_SHOP)) return false;
  return AmountOf(owner, offer.addItems.Count() > 0 ? offer.addItems.Values()[0].id : offer.id) > 0;
}

}  // namespace

bool IsOpen(const AddItemGroup& row, DateTime now) {
  const std::chrono::weekday today{std::chrono::floor<std::chrono::days>(now)};
  return row.enabled && Utility::IsWithinDates(row, now) &&
         (row.dayOfWeek < 0 || row.dayOfWeek == int(today.c_encoding()));
}

Price PriceOf(const ResourceItem& offer, const Monies& given) {
  for (auto [price, currencyID] : tokenPrices) {
    if (offer.*price >= 0) return {Price::CURRENCY, currencyID, offer.*price};
  }
  if (offer.realPrice >= 0) return {Price::STORE};
  const std::pair<int64_t, int> monies[] = {
      {given.cashPrice < 0 ? offer.cashPrice : given.cashPrice, ItemIDs::RUBY},
      {given.price < 0 ? offer.price : given.price, ItemIDs::COIN},
      {given.rozurPrice < 0 ? offer.rozurPrice : given.rozurPrice, ItemIDs::ROZUR}};
  for (auto [amount, currencyID] : monies) {
    if (amount > 0) return {Price::CURRENCY, currencyID, amount};
  }
  if (IsRecipeOffer(offer)) return {Price::MATERIAL, offer.materialItems[0].id, offer.materialItems[0].count};
  if (offer.ContainsTag(Tag::AD_SHOP)) return {Price::ADVERT};
  return {std::ranges::any_of(monies, [](auto& money) { return money.first == 0; }) ? Price::FREE : Price::NONE};
}

bool IsRecipeOffer(const ResourceItem& row) {
  return row.type == ItemType::RECIPE && !row.materialItems.empty() && row.materialItems[0].count > 0;
}

int StepPriceOf(const ResourceItem& pass, const network::TItem& own) {
  return Saturate<int>(pass.param2.Get(pass.ContainsTag(Tag::PRICE_BY_COUNT) ? own.count() : own.level()));
}

bool IsKeptAsItIs(const ResourceItem& offer) {
  return offer.addItems.Count() == 0 ||
         (offer.ContainsTag(Tag::INVENTORY_ITEM) && !offer.ContainsTag(Tag::USE_IMMEDIATE));
}

std::vector<OfferLimit> LimitsOf(const Owner& owner, const ResourceItem& offer, DateTime now) {
  using namespace ItemIDs;
  const bool isAdvert = offer.ContainsTag(Tag::AD_SHOP);
  const bool isOnlyOnce = offer.ContainsTag(Tag::ONLY_ONCE);
  const int most = isOnlyOnce || offer.ContainsTag(Tag::ONCE_PER_DAYS) ? 1 : isAdvert ? 0 : offer.maxCount;
  const int mostCrafts = IsRecipeOffer(offer) ? offer.maxCount : 0;
  const char* const everKey = isOnlyOnce || mostCrafts == 1 ? "Item_OnlyOnce" : mostCrafts > 1 ? "Item_Limit" : "";
  std::vector<OfferLimit> limits{
      {"Item_DailyLimit", offer.dailyLimit, Period::DAY, CounterOf(DAILY_BUY_LIMIT_0, offer.id),
       StatusCode::NOT_TODAY_ANYMORE},
      {"Item_WeeklyLimit", offer.weeklyLimit, Period::WEEK, CounterOf(WEEKLY_BUY_LIMIT_0, offer.id),
       StatusCode::NOT_TODAY_ANYMORE},
      {"Item_MonthlyLimit", offer.monthlyLimit, Period::MONTH, CounterOf(MONTHLY_BUY_LIMIT_0, offer.id),
       StatusCode::NOT_TODAY_ANYMORE},
      {"Item_DailyLimit", isAdvert ? offer.maxCount : 0, Period::DAY, offer.id, StatusCode::AD_SHOP_LIMIT_EXCEED},
      {everKey, most, Period::EVER, offer.id, StatusCode::NOT_BUYABLE}};
  std::erase_if(limits, [](auto& limit) { return limit.most < 1; });
  for (OfferLimit& limit : limits) {
    const bool isEver = limit.period == Period::EVER;
    const int64_t used = isEver ? AmountOf(owner, offer.id) : CountedIn(limit.period, owner, limit.counterID, now);
    limit.left = std::max<int64_t>(limit.most - used, 0);
  }
  return limits;
}

int BoughtToday(const Owner& owner, int offerID, DateTime now) {
  return CountedIn(Period::DAY, owner, CounterOf(ItemIDs::DAILY_BUY_LIMIT_0, offerID), now);
}

Allowance PurchasesToday(const Owner& owner, const ResourceItem& offer, DateTime now) {
  const int most = std::max(offer.dailyLimit, 0);
  return {std::max(most - BoughtToday(owner, offer.id, now), 0), most};
}

Verdict IsOfClanLevel(int clanLevel, const ResourceItem& offer) {
  if (clanLevel < offer.minClanLevel)
    return {StatusCode::NOT_ENOUGH_CLAN_LEVEL, "MinClanLevel_F", {offer.minClanLevel}};
  const bool isOutgrown = offer.maxClanLevel > 0 && clanLevel > offer.maxClanLevel;
  return isOutgrown ? Verdict{StatusCode::NOT_BUYABLE} : Verdict();
}

Verdict MayBuy(const Owner& owner, const ResourceItem& offer, DateTime now, int count) {
  const Verdict verdict = IsForSaleTo(owner, offer, now, count);
  return verdict ? HasNothingInstead(owner, offer) : verdict;
}

bool OwnsWhatBarsIt(const Owner& owner, const ResourceItem& offer) {
  return std::ranges::any_of(offer.dependentItemIDs, [&](int dataID) { return Owns(owner, dataID); });
}

Verdict HasNothingInstead(const Owner& owner, const ResourceItem& offer) {
  if (OwnsWhatBarsIt(owner, offer)) return {StatusCode::NOT_BUYABLE, "Item_DependentLimit"};
  if (!Owns(owner, offer.disableIfOwnedItemID)) return {};
  const ResourceItem* owned = ResourceItem::Get(offer.disableIfOwnedItemID);
  return {StatusCode::NOT_BUYABLE, L("Item_DisableIfOwned", owned ? owned->name : "")};
}

Verdict OpensRewards(const Owner& owner, const ResourceItem& offer) {
  if (IsOpenTrack(owner, offer)) return {StatusCode::NOT_BUYABLE, "Popup_GamePass_Track_AlreadyActivated"};
  return HasRewardsLeft(owner, offer);
}

// In the words that a cell shows: what is asked for last counts most.
Verdict IsForSaleTo(const Owner& owner, const ResourceItem& offer, DateTime now, int count) {
  const bool isOnlyOnce = offer.ContainsTag(Tag::ONLY_ONCE) || (IsRecipeOffer(offer) && offer.maxCount == 1);
  if ((isOnlyOnce && Owns(owner, offer.id)) || IsOpenTrack(owner, offer))
    return {StatusCode::NOT_BUYABLE, "Item_OnlyOnce"};
  if (Verdict verdict = HasGoalFor(owner, offer); !verdict) return verdict;
  if (Verdict verdict = IsPassOpen(owner, offer, now); !verdict) return verdict;
  if (Verdict verdict = HasRewardsLeft(owner, offer); !verdict) return verdict;
  if (Verdict verdict = HasClanFor(owner, offer); !verdict) return verdict;
  if (Verdict verdict = IsOfLevel(owner, offer); !verdict) return verdict;
  const network::TItem* patron = owner.ItemRecord(ItemIDs::VIP_POINT);
  if ((patron ? std::max(patron->level(), DailyGiftLevel(*patron)) : 0) < offer.minVIPPointLevel)
    return {StatusCode::NOT_ENOUGH_LEVEL, "Item_VIPLimit", {offer.minVIPPointLevel}};
  for (const OfferLimit& limit : LimitsOf(owner, offer, now) | std::views::reverse) {
    if (count <= limit.left) continue;
    if (!*limit.textKey && !offer.ContainsTag(Tag::ONCE_PER_DAYS)) return {limit.status, "Item_Full"};
    return {limit.status, limit.textKey, {limit.left, limit.most}, /*isLimit=*/true};
  }
  const bool lacksCharacter = offer.type == ItemType::AVATAR && !Owns(owner, offer.parentID);
  if (BringsNothing(owner, offer)) return {StatusCode::NOT_BUYABLE, "Item_Full"};
  if (!Utility::IsWithinDates(offer, now) || lacksCharacter || IsLookOf(owner, offer) ||
      (offer.disableAchievementID && HasAchieved(owner, offer.disableAchievementID)))
    return {StatusCode::NOT_BUYABLE};
  return {};
}
