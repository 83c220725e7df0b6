// Stats that grow with coins, level points and gems, and the rings of world stats.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "rules/LevelUp.h"
#include "rules/StatGrowth.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/world/items/Requests.h"

namespace {

// The answers are looked up when asked, not copied, so a standing shows later changes of level
// too. It holds a reference to the account and must not outlive it. A stat without a record has
// level 0.
StatStanding StandingOf(Account& account) {
  auto levelOf = [&account](int id) {
    const network::TItem* own = account.FindItemByDataID(id);
    return own ? own->level() : 0;
  };
  return {account.Player().public_().level(), levelOf, [&account](int id) { return StateOfGoal(account, id); }};
}

// The client looks only at stats of which it has a record.
void BeginStats(Account& account) {
  for (const ResourceItem* stat : ResourceManager::Get().GetItemsByType(ItemType::STAT)) {
    if (!IsBoughtStat(*stat)) continue;
    network::TItem& own = RecordOf(account, stat->id);
    own.set_count(1);
    // Levels already reached stay; only those below 1 are raised.
    own.set_level(std::max(own.level(), 1));
  }
}

bool IsOpen(const ResourceItem& stat, const StatStanding& standing) {
  if (!stat.visible || !standing.HasEnoughParents(stat)) return false;
  // Stats below the world family need no more than their parents and an open lock; the rules about
  // rings start after this line.
  if (stat.group < StatFamily::WORLD) return !standing.IsLocked(stat);
  if (!stat.ContainsTag(Tag::MAIN)) return true;
  const WorldGrade ring(stat.group, stat.grade);
  const ResourceItem* chosen = ring.Chosen(standing);
  // A ring has one main stat. Once one is chosen the others stay closed, and before that any of
  // them opens as soon as the ring has enough of its sub stats.
  return (!chosen || chosen == &stat) && ring.HasEnoughSubStats(stat, standing);
}

void Train(Raising& raise) {
  if (!IsOpen(raise.row, StandingOf(raise.me))) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_StatLocked"};
  RaiseByTable(raise);
}

// All that was spent on the ring comes back, but for the coins.
void ResetRing(Account& account, const ResourceItem& resetItem) {
  if (!StandingOf(account).CanReset(resetItem)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoReset"};
  Pay(account, resetItem.id, 1);
  for (auto [step, id] : resetItem.targetItemID.Entries()) {
    // Read before the level is set back, since the refund depends on it. A stat at level 4 gives
    // back the bills of levels 1, 2 and 3; one at level 1 gives back nothing.
    const int reached = RecordOf(account, id).level();
    RecordOf(account, id).set_level(1);
    for (int level = 1; level < reached; level++) {
      for (auto [dataID, count] : LevelUpBill(RowOf(id), level)) {
        // An id of 0 is an empty place in the bill.
        if (dataID != 0 && dataID != ItemIDs::COIN) Give(account, dataID, count);
      }
    }
  }
}

void UseResetItem(Using& use) { ResetRing(use.me, use.row); }

const ResourceItem* ResetItemIn(const ResourceItem& set) {
  // A set counts only if its sole content is a reset item. IsResetSet asks the same, so
  // BuyResetSet always finds one.
  const ResourceItem* only = set.addItems.Count() == 1 ? ResourceItem::Get(set.addItems.GetSafe(0)->id) : nullptr;
  return only && only->ContainsTag(Tag::UTILITY_RESET_WORLD_LEVEL_STATS) ? only : nullptr;
}

bool IsResetSet(const ResourceItem& row) { return row.type == ItemType::SET && ResetItemIn(row); }

// It is used at once.
void BuyResetSet(Buying& purchase) {
  BuyByTable(purchase);
  // ResetRing spends the item just bought, so it must not be reported as added.
  purchase.result.clear_add_items();
  ResetRing(purchase.me, *ResetItemIn(purchase.row));
}

// Every stat record in the private bag adds its values for its level. Records without a level add
// nothing.
void AddTraining(Account& account, std::vector<float>& stats) {
  for (const network::TItem& item : account.Player().private_bag().items()) {
    const ResourceItem* known = ResourceItem::Get(item.data_id());
    if (known && known->type == ItemType::STAT && item.level() > 0) known->addStats.Apply(stats, item.level(), 1);
  }
}

// Two stats of the first ring are finished, so that one more opens its middle.
void PrepareVeteran(Account& account) {
  constexpr int starSand = 1800001;
  constexpr std::pair<int, int> levels[] = {{1001, 124},  {1002, 120},  {1003, 117},
                                            {1804101, 6}, {1804102, 6}, {1804103, 4}};
  // Levels are set directly: no bill is paid and no parent is asked for.
  for (auto [id, level] : levels) RecordOf(account, id).set_level(level);
  Give(account, starSand, 400);
}

const RulesByKind rules{
    {IsBoughtStat, Train}, {Tag::UTILITY_RESET_WORLD_LEVEL_STATS, UseResetItem}, {IsResetSet, BuyResetSet}};
const OnSignIn onSignIn{BeginStats};
const StatSource statSource{AddTraining};
const Prepared veteran("veteran", PrepareVeteran);

}  // namespace
