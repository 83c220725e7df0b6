#include "data/ResourceItem.h"
#include "net/messages/items/growth.pb.h"
#include "rules/Dice.h"
#include "rules/LevelUp.h"
#include "server/Players.h"
#include "server/model/Goals.h"
#include "server/world/items/Requests.h"

using network::LevelUpItem;
using network::TItem;

namespace {

// Stats are had from the start. Anything else must have been got.
bool BeginsAtNothing(const ResourceItem& row) {
  return row.type == ItemType::STAT || row.type == ItemType::CLAN_STAT || row.type == ItemType::CLAN_MASTER_STAT ||
         row.type == ItemType::NODE;
}

// In percent. The support items are paid.
float ChanceOf(Raising& raise) {
  if (raise.row.levelUpProbPercent.Empty()) return 100;
  const LevelUpChance chance(raise.item);
  const TItem& support = raise.request.selected_prob_bonus_item();
  if (support.count() == 0 || chance.IsCertain()) return chance.With(0);
  if (support.data_id() == 0 || support.data_id() != raise.row.levelUpProbBonusItemID)
    throw Refusal{StatusCode::BAD_REQUEST};
  Pay(raise.me, support.data_id(), support.count());
  return chance.With(support.count());
}

bool TryOnce(Raising& raise) {
  const ResourceItem& row = raise.row;
  TItem& item = raise.item;
  const int level = item.level();
  Demand(MayRaise(raise.me, item));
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
  if (request.cnt() < 0) throw Refusal{StatusCode::BAD_REQUEST};
  LevelUpItem capped = request;
  capped.set_cnt(std::min(request.cnt(), mostAtOnce));
  if (request.item_id() == 0 && IsPiece(RowOf(request.item_data_id()))) throw Refusal{StatusCode::BAD_REQUEST};
  TItem& item = request.item_id() ? OwnedItem(me, request.item_id()) : RecordOf(me, request.item_data_id());
  LevelUpItem::Result result;
  Raising raise{{player, me, RowOf(item.data_id()), capped, result}, item};
  if (!FollowRule(raise)) RaiseByTable(raise);
  return result;
}

const Handlers handlers{Raise};

}  // namespace

void RaiseByTable(Raising& raise) {
  const ResourceItem& row = raise.row;
  Demand(MayGrow(row));
  if (BeginsAtNothing(row))
    raise.item.set_count(1);
  else if (raise.item.level() < 1 && GetItemCount(raise.item) < 1)
    throw Refusal{StatusCode::NOT_FOUND_ITEM};
  for (int left = std::max(raise.request.cnt(), 1); left > 0; left--) {
    if (!TryOnce(raise)) return raise.result.set_prob_failed(true);
  }
}

void GainLevel(Account& account, TItem& item) {
  item.set_level(item.level() + 1);
  CountDeed(account, {Tag::ACH_LEVEL_UP_ITEM, item.data_id()});
  ReachInDeed(account, {Tag::ACH_LEVEL_UP_ITEM_CONDITION, item.data_id(), item.level()});
}
