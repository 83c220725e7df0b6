#include "core/ItemIDs.h"
#include "server/Players.h"
#include "server/model/Dice.h"
#include "server/model/Goals.h"
#include "server/world/items/Requests.h"

using network::LevelUpItem;
using network::TItem;

namespace {

bool HasPrice(const ResourceItem& row) {
  return !row.levelUpPrice.Empty() || !row.levelUpCashPrice.Empty() || !row.levelUpCount.Empty();
}

// Stats are had from the start. Anything else must have been got.
bool BeginsAtNothing(const ResourceItem& row) {
  return row.type == ItemType::STAT || row.type == ItemType::CLAN_STAT || row.type == ItemType::CLAN_MASTER_STAT ||
         row.type == ItemType::NODE;
}

// In percent. The support items are paid.
float ChanceOf(Raising& raise) {
  const ResourceItem& row = raise.row;
  const int level = raise.item.level(), mostFailures = row.levelUpProbFailLimit.Get(level);
  bool isGuaranteed = mostFailures > 0 && raise.item.option().prob_failed_cnt() >= mostFailures;
  if (row.levelUpProbPercent.Empty() || isGuaranteed) return 100;
  float chance = row.levelUpProbPercent.Get(level);
  const TItem& support = raise.request.selected_prob_bonus_item();
  if (support.count() == 0) return chance;
  if (support.data_id() == 0 || support.data_id() != row.levelUpProbBonusItemID) throw Refusal{StatusCode::BAD_REQUEST};
  Pay(raise.me, support.data_id(), support.count());
  float most = row.levelUpProbMaxBonusPercent.Get(level);
  float raised = chance + row.levelUpProbBonusPercent.Get(level) * float(support.count());
  return std::max(chance, std::min(raised, most > 0 ? most : 100));
}

bool TryOnce(Raising& raise) {
  const ResourceItem& row = raise.row;
  TItem& item = raise.item;
  const int level = item.level();
  if (level >= GetMaxLevel(item)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_HighestLevel"};
  if (row.maxDurability > 0 && item.option().durability() < 1)
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_Broken"};
  Pay(raise.me, LevelUpBill(row, level));
  bool isLucky = Dice::Chance(ChanceOf(raise));
  if (int wear = row.levelUpDurabilityPenalty.Get(level); wear > 0) {
    item.mutable_option()->set_durability(std::max(item.option().durability() - wear, 0));
  }
  if (!isLucky) {
    item.mutable_option()->set_prob_failed_cnt(item.option().prob_failed_cnt() + 1);
    return false;
  }
  if (item.option().has_prob_failed_cnt()) item.mutable_option()->clear_prob_failed_cnt();
  if (item.option().has_main_option_level()) {
    int more = Dice::Between(row.mainOptionMinLevelUp.Get(level), row.mainOptionMaxLevelUp.Get(level));
    item.mutable_option()->set_main_option_level(item.option().main_option_level() + more);
  }
  GainLevel(raise.me, item);
  return true;
}

LevelUpItem::Result Raise(WorldPlayer& player, const LevelUpItem& request) {
  Account& me = player.Me();
  if (request.cnt() < 0 || request.cnt() > mostAtOnce) throw Refusal{StatusCode::BAD_REQUEST};
  if (request.item_id() == 0 && IsPiece(RowOf(request.item_data_id()))) throw Refusal{StatusCode::BAD_REQUEST};
  TItem& item = request.item_id() ? OwnedItem(me, request.item_id()) : RecordOf(me, request.item_data_id());
  if (request.has_shown_level() && request.shown_level() != item.level())
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Purchase_Changed"};
  LevelUpItem::Result result;
  Raising raise{{player, me, RowOf(item.data_id()), request, result}, item};
  if (!FollowRule(raise)) RaiseByTable(raise);
  return result;
}

const Handlers handlers{Raise};

}  // namespace

void RaiseByTable(Raising& raise) {
  const ResourceItem& row = raise.row;
  if (!row.upgradable || !HasPrice(row)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  if (raise.me.Player().public_().level() < row.availableLevel) throw Refusal{StatusCode::NOT_ENOUGH_LEVEL};
  if (BeginsAtNothing(row))
    raise.item.set_count(1);
  else if (raise.item.level() < 1 && GetItemCount(raise.item) < 1)
    throw Refusal{StatusCode::NOT_FOUND_ITEM};
  for (int left = std::max(raise.request.cnt(), 1); left > 0; left--) {
    if (!TryOnce(raise)) return raise.result.set_prob_failed(true);
  }
}

// A weapon that names no material takes copies of itself.
Bill LevelUpBill(const ResourceItem& row, int level) {
  int material = row.levelUpItemID.Empty() && row.type == ItemType::WEAPON ? row.id : row.levelUpItemID.Get(level);
  return {{ItemIDs::RUBY, row.levelUpCashPrice.Get(level)},
          {ItemIDs::COIN, row.levelUpPrice.Get(level)},
          {material, row.levelUpCount.Get(level)},
          {row.levelUpSubItemID.Get(level), row.levelUpSubCount.Get(level)}};
}

void GainLevel(Account& account, TItem& item) {
  item.set_level(item.level() + 1);
  CountDeed(account, {Tag::ACH_LEVEL_UP_ITEM, item.data_id()});
  ReachInDeed(account, {Tag::ACH_LEVEL_UP_ITEM_CONDITION, item.data_id(), item.level()});
}
