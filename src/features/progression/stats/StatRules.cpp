/*
 * Works out from the stat tables and the player's own items which stats a family lists, why one is
 * locked and what its next levels cost, and sends the purchase. A bought level is read through
 * StoredLevel, where 1 means that nothing is bought yet. A caller gathers levels in a StatBatch,
 * which prices them by StepCost, and hands its count to RaiseStat. The badge checks at the end go
 * over the same tables without a batch.
 */
#include "features/progression/stats/StatRules.h"

#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "data/AddStats.h"
#include "data/Localizer.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/players.pb.h"
#include "shell/Ask.h"
#include "shell/BadgeSource.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"

static const StatList& AllStats() { return ResourceManager::Get().GetItemsByType(ItemType::STAT); }

// A negative entry in the tables counts as 0, so a gathered price never falls as levels are added.
static int64_t StepCost(const ResourceItem& stat, int level) {
  return std::max<int64_t>(stat.group == StatFamily::GOLD ? stat.levelUpPrice.Get(level) : stat.levelUpCount.Get(level),
                           0);
}

// Stops at INT64_MAX instead of overflowing. `sum` must not be negative, or the subtraction itself
// could overflow.
static int64_t AddUpToMost(int64_t sum, int64_t more) { return sum + std::min(more, INT64_MAX - sum); }

// The player's level is copied here, while item levels and achievement states are looked up anew
// at each question. An achievement that the player lacks counts as DISABLED.
StatStanding MyStanding() {
  auto stateOf = [](int id) {
    const AchievementPtr& own = MyPlayer::Get()->GetOrCreateAchievementByDataID(id);
    return own ? own->state() : ResourceAchievement::State::DISABLED;
  };
  return {MyPlayer::Get()->Level(), [](int id) { return MyPlayer::Get()->GetOrCreateItem(id)->level(); }, stateOf};
}

int StoredLevel(const ResourceItem& stat) { return std::max(MyPlayer::Get()->GetOrCreateItem(stat.id)->level(), 1); }

int CurrencyOfFamily(int family) {
  return family == StatFamily::GOLD          ? ItemIDs::COIN
         : family == StatFamily::LEVEL_POINT ? ItemIDs::LEVEL_POINT
                                             : ItemIDs::ONI_GEM;
}

// --- Tables

StatList GetStatRows(int family) {
  const StatStanding me = MyStanding();
  StatList rows;
  bool isGoldOfUse = false;
  for (const ResourceItem* stat : AllStats()) {
    if (!IsBoughtStat(*stat)) continue;
    // Asked before the filter below, so that a gold stat that is hidden or of another family
    // counts too.
    isGoldOfUse |= stat->group == StatFamily::GOLD && !me.IsFinished(*stat);
    if (stat->visible && stat->group == family && !stat->addStats.Empty() && me.HasEnoughParents(*stat))
      rows.push_back(stat);
  }
  // Open is 0, locked 1, finished 2, and `order` decides within each: an open stat of order 9
  // stands before a finished one of order 1.
  std::ranges::stable_sort(rows, {}, [&](const ResourceItem* stat) {
    return std::pair(me.IsLocked(*stat) ? 1 : me.IsFinished(*stat) ? 2 : 0, stat->order);
  });
  const ResourceItem* exchange = ResourceItem::Get(ItemIDs::SET_GOLD_TO_ONI_GEM);
  // Put in after the sort, so that it stays first. Callers tell it from a stat by its type.
  if (exchange && !isGoldOfUse && family != StatFamily::LEVEL_POINT) rows.insert(rows.begin(), exchange);
  return rows;
}

std::string GetLockReasons(const ResourceItem& stat) {
  const StatStanding me = MyStanding();
  // What is acquired stays open, even if a condition below is not met.
  if (me.IsAcquired(stat.id)) return "";
  std::string lines;
  for (auto* parent : me.UnfinishedParents(stat)) lines += L("Popup_Stats_LimitStats", parent->name) + "\n";
  if (me.level < stat.availableLevel) lines += L("Popup_Stats_LimitLevel", stat.availableLevel) + "\n";
  const ResourceAchievement* gate = ResourceAchievement::Get(stat.availableAchievementID);
  if (gate && me.IsGated(stat)) lines += L("Popup_Stats_LimitAchievement", gate->name);
  return std::string(Utility::Trim(lines));
}

std::string GetRaisedStatName(const ResourceItem& stat) {
  auto raised = stat.addStats.Stats();
  return raised.empty() ? "" : L(raised.front().key);
}

std::string GetStatValueText(const ResourceItem& stat, int level, const char* format) {
  auto raised = stat.addStats.Stats();
  if (raised.empty()) return "0";
  const AddStats::AddStat& first = raised.front();
  return Utility::SFormat(format, first.value.Get(level), GlobalConstants::IsStatPercent(first.key) ? "%" : "");
}

// Works on a copy, so that a later unit is added whole or not at all. With 100 goods and steps of
// 30, 40 and 50, a unit below 0 stops at 2 levels for 70. Single units get as far too, and the
// third leaves the batch as it is. `left` cuts a unit of 10 to the levels that remain below
// maxLevel.
void StatBatch::Add(const ResourceItem& stat, int level, int unit, int64_t goods) {
  const int left = stat.maxLevel - level - count;
  StatBatch more = *this;
  for (int step = 0; step < (unit < 0 ? left : std::min(unit, left)); step++) {
    const int64_t sum = AddUpToMost(more.price, StepCost(stat, level + more.count));
    if (sum > goods && unit < 0 && more.count > 0) break;
    if (sum > goods && count > 0) return;
    more = {more.count + 1, sum};
  }
  *this = more;
}

// 2500 gold at a price of 1000 gives 2. A price below 1 gives 0 instead of a division by zero.
int GetExchangeCount(int64_t gold, int64_t price) {
  constexpr int64_t most = 10'000;
  return price < 1 ? 0 : int(std::clamp<int64_t>(gold / price, 0, most));
}

void RaiseStat(Component* asker, int statID, int count, std::function<void(bool)> done) {
  network::LevelUpItem request;
  request.set_item_data_id(statID);
  request.set_cnt(count);
  auto worked = [done](auto&) {
    PlayFX("getReward");
    LoginEdgeQuick();
    if (done) done(true);
  };
  auto failed = [done] {
    if (done) done(false);
  };
  Load(asker, request, worked, {.failed = failed, .withLoading = false, .outlives = true});
}

// --- Badges

static bool IsUpgradableWith(int currency) {
  const MyPlayer* me = MyPlayer::Get();
  if (!me) return false;
  return std::ranges::any_of(AllStats(), [&](const ResourceItem* stat) {
    const ItemPtr& own = me->GetItemByDataID(stat->id);
    if (!stat->visible || !own || own->level() >= stat->maxLevel) return false;
    const int64_t cost = currency == ItemIDs::COIN                ? stat->levelUpPrice.Get(own->level())
                         : stat->levelUpItemID.Get(1) == currency ? stat->levelUpCount.Get(own->level())
                                                                  : 0;
    // A cost of 0, as for a stat paid in another currency, lights no badge.
    return cost > 0 && cost <= me->GetItemCount(currency);
  });
}

using enum GameEventType;
const std::vector changes{MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED};
// Built from `changes`, so it must stay below it: globals of one source file are set up from top
// to bottom.
const BadgeSource badges[] = {{"Stats", changes, IsGoldStatUpgradable},
                              {"Stats", changes, IsLevelStatUpgradable},
                              {"Stats", changes, IsOniGemStatUpgradable}};

bool IsGoldStatUpgradable() { return IsUpgradableWith(ItemIDs::COIN); }
bool IsLevelStatUpgradable() { return IsUpgradableWith(ItemIDs::LEVEL_POINT); }
bool IsOniGemStatUpgradable() { return IsUpgradableWith(ItemIDs::ONI_GEM); }
