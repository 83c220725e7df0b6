/*
 * Decides whether an item can gain a level or a higher cap, what that costs and how likely it is.
 * NextStepOf is the hub: it says whether a level, an extension of the cap or nothing comes next,
 * and the checks and NextBill follow it. Bills are built from the row's price columns at the
 * current level and then held against what the owner has. The chances are read from the same row
 * and level.
 */
#include "rules/LevelUp.h"

#include <cmath>

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/messages/players.pb.h"
#include "rules/Items.h"
#include "rules/Owner.h"

static bool CostsNothing(const Charge& charge) { return charge.dataID == 0 || charge.count < 1; }

static Verdict Blocked(int status, const std::string& reason) {
  return {status, "Popup_UpgradeEquipment_Alert_" + reason};
}

Verdict MayGrow(const ResourceItem& row) {
  // Rows with orb slots are turned away before their prices are looked at.
  if (row.maxOrbSlot > 0) return {StatusCode::CANNOT_DO_NOW, "Popup_EquipmentInfo_RealmEquipment_LockUpgrade"};
  const bool hasPrice = !row.levelUpPrice.Empty() || !row.levelUpCashPrice.Empty() || !row.levelUpCount.Empty();
  return row.upgradable && hasPrice ? Verdict() : Verdict{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
}

Verdict MayRaise(const Owner& owner, const network::TItem& item) {
  const ResourceItem* row = GetData(item);
  if (!row) return {StatusCode::INVALID_ITEM_DATA};
  if (Verdict grows = MayGrow(*row); !grows) return grows;
  if (owner.PlayerRecord().public_().level() < row->availableLevel) return {StatusCode::NOT_ENOUGH_LEVEL};
  // The order of the checks decides which reason the player sees: the cap comes before the money,
  // and the money before the durability.
  if (NextStepOf(item) != NextStep::LEVEL) return Blocked(StatusCode::CANNOT_DO_NOW, "MAX_LEVEL");
  if (Verdict money = MayAfford(owner, LevelUpBill(*row, item.level())); !money) return money;
  const bool isWorn =
      row->maxDurability > 0 && item.option().durability() < row->levelUpDurabilityPenalty.Get(item.level());
  return isWorn ? Blocked(StatusCode::CANNOT_DO_NOW, "NOT_ENOUGH_DURABILITY") : Verdict();
}

bool CanLevelUp(const Owner& owner, const network::TItem& item) {
  const ResourceItem* row = GetData(item);
  // Narrower than MayRaise in one way and wider in another: it stops at the row's cap even if the
  // item's own is higher, but ignores the player's level and the durability.
  return row && !IsDefaultMaxLevel(item) && MayPay(owner, LevelUpBill(*row, item.level()));
}

Verdict MayExtend(const Owner& owner, const network::TItem& item) {
  switch (NextStepOf(item)) {
    case NextStep::LEVEL:
      return {StatusCode::CANNOT_DO_NOW, "Refusal_BelowCap"};
    case NextStep::NONE:
      return Blocked(StatusCode::CANNOT_DO_NOW, "MAX_LEVEL");
    case NextStep::CAP:
      break;
  }
  const Verdict money = MayPay(owner, NextBill(item));
  return money ? money : Verdict{money.status, "Popup_UpgradeEquipment_ExtendAlert_NOT_ENOUGH_MATERIAL"};
}

NextStep NextStepOf(const network::TItem& item) {
  const ResourceItem* row = GetData(item);
  const int ownCap = item.option().max_level();
  // An own cap above 0 replaces the common one, even if it is lower.
  if (item.level() < (ownCap > 0 ? ownCap : GetMaxLevel(item))) return NextStep::LEVEL;
  return row && item.level() < row->extendedMaxLevel ? NextStep::CAP : NextStep::NONE;
}

// --- What it costs

Verdict MayAfford(const Owner& owner, const Bill& bill) {
  const Verdict money = MayPay(owner, bill);
  return money ? money : Blocked(money.status, "NOT_ENOUGH_MATERIAL");
}

// A weapon that names no material takes copies of itself.
Bill LevelUpBill(const ResourceItem& row, int level) {
  const int material =
      row.levelUpItemID.Empty() && row.type == ItemType::WEAPON ? int(row.id) : int(row.levelUpItemID.Get(level));
  Bill bill{{ItemIDs::RUBY, row.levelUpCashPrice.Get(level)},
            {ItemIDs::COIN, row.levelUpPrice.Get(level)},
            {material, row.levelUpCount.Get(level)},
            {row.levelUpSubItemID.Get(level), row.levelUpSubCount.Get(level)}};
  // Columns that are empty or 0 at this level would otherwise leave lines without an item or
  // amount in the bill.
  std::erase_if(bill, CostsNothing);
  return bill;
}

// The first step is that from the row's own cap.
Bill ExtensionBill(const ResourceItem& row, int level) {
  // With a row cap of 50, level 50 gives step 1 and level 60 step 11; anything below 50 is held at
  // 1.
  const int step = std::max(level - row.maxLevel + 1, 1);
  return {{row.extendLevelItemID.Get(step), row.extendLevelCount.Get(step)}};
}

Bill NextBill(const network::TItem& item) {
  const ResourceItem* row = GetData(item);
  // Without a row the step is NONE, so `row` is not dereferenced below.
  const NextStep step = row ? NextStepOf(item) : NextStep::NONE;
  return step == NextStep::LEVEL ? LevelUpBill(*row, item.level())
         : step == NextStep::CAP ? ExtensionBill(*row, item.level())
                                 : Bill();
}

// --- How likely it is

LevelUpChance::LevelUpChance(const network::TItem& item) {
  const ResourceItem* row = GetData(item);
  if (!row) return;
  const int level = item.level();
  base = row->levelUpProbPercent.Get(level);
  perBooster = row->levelUpProbBonusPercent.Get(level);
  // Without a positive limit in the row, `top` keeps its default.
  if (float most = row->levelUpProbMaxBonusPercent.Get(level); most > 0) top = most;
  if (row->levelUpProbFailLimit.Empty()) return;
  // Failures so far are taken off the limit: 10 less 4 leaves 6.
  failuresLeft = Saturate<int>(double(row->levelUpProbFailLimit.Get(level)) - item.option().prob_failed_cnt());
}

int LevelUpChance::MostBoosters() const {
  if (IsCertain() || perBooster <= 0 || base >= top) return 0;
  // Rounded up, so that the last booster may overshoot: from 40 to 100 at 7 each takes 9, not 8.
  return Saturate<int>(std::ceil((top - base) / perBooster));
}

// The bonus is the gain over the base, not the raised chance: 20 at a ratio of 1.5 gives 10. It
// reads `base`, which therefore has to be initialised first.
RelicChance::RelicChance(const ResourceItem& relic, int level)
    : base(relic.levelUpProbPercent.Get(level)), bonus(base * relic.levelUpProbBonusPremiumRatio - base) {}
