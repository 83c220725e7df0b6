#include "features/shop/draws/DrawRules.h"

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/TimedCalls.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "engine/base/Guard.h"
#include "features/shop/offers/OfferRules.h"
#include "features/weapons/WeaponScreen.h"
#include "net/AchIDs.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Bonuses.h"
#include "rules/DrawKinds.h"
#include "rules/ItemParams.h"
#include "rules/Periods.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

static const MyPlayer& Me() { return *MyPlayer::Get(); }
static const auto& Tagged(Tag tag) { return ResourceManager::Get().GetItemsByTag(tag); }

static GamePrefs<int> DelayOf(const ResourceItem& product) {
  return {Utility::SFormat("AD_SHOP_DATE_DELAYED_LIMIT_{0}", product.id), -1, {.autoSave = true, .eachChain = true}};
}

const std::vector drawEvents{GameEventType::MY_PLAYER_ITEM_UPDATED};
const BadgeSource freeDraws[] = {{"Gacha", drawEvents, [] { return GetSpawnAD(Tag::SPAWN_SHURIKEN).IsFree(); }},
                                 {"Gacha", drawEvents, [] { return GetSpawnAD(Tag::SPAWN_PET).IsFree(); }},
                                 {"Gacha", drawEvents, [] { return GetSpawnAD(Tag::SPAWN_SKIN).IsFree(); }}};

static bool IsSoldFor(const ResourceItem& product, int currencyID) {
  constexpr std::pair<int, int ItemPrices::*> prices[] = {{ItemIDs::RUBY, &ItemPrices::cashPrice},
                                                          {ItemIDs::SPAWN_TICKET, &ItemPrices::spawnTicketPrice},
                                                          {ItemIDs::SPAWN_PET_TICKET, &ItemPrices::spawnPetTicketPrice},
                                                          {ItemIDs::ROZUR, &ItemPrices::rozurPrice},
                                                          {ItemIDs::SILK, &ItemPrices::silkPrice}};
  return std::ranges::all_of(prices,
                             [&](auto& price) { return price.first != currencyID || product.*price.second >= 0; });
}

static bool HasTicketsFor(const ResourceItem* product) {
  const MaterialItem* ticket = TicketOf(*product);
  return ticket && product->visible && product->buyable && Me().GetItemCount(ticket->id) >= std::max(ticket->count, 1);
}

Tag DrawKindOf(const ResourceItem& product) {
  const DrawKind* kind = DrawKind::Of(product);
  return kind ? kind->product : Tag::UNKNOWN;
}

const network::TItem* GetSpawnInfo(Tag tag) {
  const bool hasLevel = tag == Tag::SPAWN_SHURIKEN || tag == Tag::SPAWN_PET;
  return hasLevel ? Me().GetOrCreateItem(DrawKind::Of(tag)->recordID).get() : nullptr;
}

int GetSpawnEXPNeeded(Tag kind) {
  const network::TItem* record = GetSpawnInfo(kind);
  return record ? DrawKind::Of(kind)->EXPNeeded(record->level()) : 0;
}

// --- Free draws

AdvertDraw GetSpawnAD(Tag kind) {
  auto found =
      std::ranges::find_if(Tagged(kind), [](auto* one) { return one->ContainsTag(Tag::AD_SHOP) && IsOnSale(*one); });
  if (found == Tagged(kind).end()) return {};
  const ResourceItem& product = **found;
  const int delayedUntil = DelayOf(product).Get();
  const auto [left, most] = PurchasesToday(product);
  AdvertDraw draw{&product, left < 1, left < most && worldClock.ServerTime() < delayedUntil};
  if (draw.IsFree()) return draw;
  draw.freeAt = draw.limitReached ? NextMidnight() : ServerMoment(worldClock, delayedUntil);
  untilAtCallbacks[Utility::SFormat("POPUP_GACHA_SPAWN_AD_{0}", product.id)] = {int64_t(draw.freeAt.Time()),
                                                                                [] { BadgeSource::AskAgain("Gacha"); }};
  return draw;
}

void DelayAdvertDraw(const ResourceItem& product) {
  DelayOf(product).Set(Saturate<int>(worldClock.ServerTime() + product.clientBuyDelay));
  BadgeSource::AskAgain("Gacha");
}

// --- Choices

DrawChoices ListDraws(Tag kind, int currencyID, size_t cells) {
  DrawChoices choices{.advert = GetSpawnAD(kind)};
  auto& products = choices.products;
  for (const ResourceItem* one : Tagged(kind)) {
    if (!one->ContainsTag(Tag::AD_SHOP) && one->recipeID == 0 && IsOnSale(*one) && IsSoldFor(*one, currencyID))
      products.push_back(one);
  }
  std::ranges::stable_sort(products, {}, [](const ResourceItem* one) { return one->order > 0 ? one->order : one->id; });
  auto putFirst = [&](const ResourceItem* product) {
    if (products.size() < cells || products.empty())
      products.insert(products.begin(), product);
    else
      products[0] = product;
  };
  choices.isAdvertLeftOut = choices.advert.product && products.size() >= cells && !choices.advert.IsFree();
  if (choices.advert.product && !choices.isAdvertLeftOut) putFirst(choices.advert.product);
  if (auto ticketed = std::ranges::find_if(Tagged(kind), HasTicketsFor); ticketed != Tagged(kind).end()) {
    putFirst(*ticketed);
    choices.isAdvertLeftOut = false;
  }
  if (!products.empty()) choices.last = products.back();
  products.resize(std::min(products.size(), cells));
  return choices;
}

const MaterialItem* TicketOf(const ResourceItem& product) {
  const ResourceItem* recipe = ResourceItem::Get(product.recipeID);
  return recipe && !recipe->materialItems.empty() ? &recipe->materialItems[0] : nullptr;
}

bool IsDailyLimitReached(const ResourceItem& product) {
  const auto [left, most] = PurchasesToday(product);
  return most > 0 && left < 1;
}

// --- Bonuses

std::vector<const ResourceItem*> GetBonusItems(Tag tag) {
  const DrawKind* kind = DrawKind::Of(tag);
  return kind && kind->bonus ? BonusesOf(Me(), *kind->bonus) : std::vector<const ResourceItem*>();
}

float GetBonusEXP(const ResourceItem* product, Tag kind) {
  if (product && kind != Tag::SPAWN_SHURIKEN && kind != Tag::SPAWN_PET) kind = DrawKindOf(*product);
  float percent = 0;
  for (const ResourceItem* item : GetBonusItems(kind)) percent += item->bonusPercent;
  return percent;
}

int64_t GetBonusDraws() {
  const network::TItem& tickets = *Me().GetOrCreateItem(ItemIDs::SPAWN_SHURIKEN_BONUS_TICKET);
  return int64_t(tickets.count()) + ExtraTickets(tickets);
}

Streak GetStreak(Tag kind) {
  const network::TItem* record = GetSpawnInfo(kind);
  const ResourceItem* row = record ? ResourceItem::Get(DrawKind::Of(kind)->recordID) : nullptr;
  if (!row) return {};
  const int level = CountedIn(Period::WEEK, Me(), row->id, worldClock.ServerDateTime());
  const ConditionValue<float>& ratios = ExtraCardsBy(*row);
  return {ratios.Get(level) * 100, ratios.Get(ratios.Count()) * 100, IsEventTriggerForBonus3(ratios.Count())};
}

bool IsEventTriggerForBonus3(int maxLevel) { return maxLevel > 1000; }

std::vector<const ResourceAchievement*> GetSpawnLevelAchs(Tag kind) {
  std::vector<const ResourceAchievement*> goals;
  if (kind == Tag::SPAWN_SKIN) {
    if (const ResourceAchievement* goal = ResourceAchievement::Get(AchIDs::SKIN_SPAWN_CONFIRMED)) goals.push_back(goal);
  } else if (const bool isPet = kind == Tag::SPAWN_PET; isPet || kind == Tag::SPAWN_SHURIKEN) {
    for (auto* goal :
         ResourceManager::Get().GetAchievementsByTag(isPet ? Tag::ACH_SPAWN_PET : Tag::ACH_SPAWN_LEVEL_EXP)) {
      if (goal->visible && goal->type == AchievementType::NORMAL && (!isPet || goal->targetPopup == "Popup_Gacha"))
        goals.push_back(goal);
    }
  }
  return goals;
}

Ceiling GetCeiling(Tag kind) {
  Ceiling ceiling;
  const network::TItem* record = kind == Tag::SPAWN_SHURIKEN ? GetSpawnInfo(kind) : nullptr;
  const int64_t position = record ? DrawPosition(record->level(), record->exp()) : 0;
  for (const ResourceAchievement* goal : GetSpawnLevelAchs(kind)) {
    if (goal->addItems.empty()) continue;
    const bool isPassed = record && goal->param1 <= position;
    if (!ceiling.shown && !isPassed && !Me().IsAchievementGotReward(goal->id)) ceiling.shown = goal;
    if (!ceiling.claimable && (isPassed || !record) && Me().IsAchievementCompleted(goal->id)) ceiling.claimable = goal;
  }
  if (!ceiling.shown) ceiling.shown = ceiling.claimable;  // the last one can be taken too
  if (!ceiling.shown) return ceiling;
  ceiling.progress = record ? record->exp() : GoalProgress(*Me().GetOrCreateAchievementByDataID(ceiling.shown->id));
  ceiling.target = record ? std::max(ceiling.shown->param1 - DrawPosition(record->level(), 0), ceiling.progress)
                          : ceiling.shown->completeParam1;
  return ceiling;
}

// --- Chances

std::vector<const ResourceItem*> GetRateRows(Tag tag) {
  const DrawKind* kind = DrawKind::Of(tag);
  if (!kind) return {};
  std::vector<const ResourceItem*> rows(Tagged(kind->rates).begin(), Tagged(kind->rates).end());
  std::ranges::stable_sort(rows, {}, &ResourceItem::clientMinLevel);
  return rows;
}

float ChanceOf(const AddItem& line) { return line.probPercent == 100 ? line.weight : line.probPercent; }

bool IsHighlight(Tag kind, const ResourceItem& drawn) {
  constexpr float rarePercent = 10;
  if (kind == Tag::SPAWN_PET) return drawn.grade > (drawn.type == ItemType::PET ? 2 : 3);
  if (kind == Tag::SPAWN_SKIN)
    return drawn.type == ItemType::AVATAR || (drawn.type == ItemType::MATERIAL && drawn.grade > 3);
  const DrawKind* draw = DrawKind::Of(kind);
  if (!draw || drawn.grade <= 2) return false;
  const ResourceItem* rates = draw->RatesAt(Me().GetOrCreateItem(draw->recordID)->level());
  const AddItem* line = rates ? rates->addItems.GetSafe(drawn.grade - 1) : nullptr;
  return !line || line->weight <= rarePercent;
}
