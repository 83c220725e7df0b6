/*
 * Reads what an owner has and has reached from the records that an Owner hands out. Coins, rubies
 * and clan tokens are fields of the private player record, whatever else is asked for is looked up
 * as an item.
 */
#include "rules/Owner.h"

#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "net/messages/players.pb.h"
#include "rules/Items.h"

int64_t AmountOf(const Owner& owner, int dataID) {
  auto& own = owner.PlayerRecord().private_();
  switch (dataID) {
    case ItemIDs::COIN:
      return own.game_money();
    case ItemIDs::RUBY:
      return own.cash_money();
    case ItemIDs::CLAN_TOKEN:
      return own.clan_money();
  }
  const network::TItem* item = owner.ItemRecord(dataID);
  return item ? GetItemCount(*item) : 0;
}

bool HasAchieved(const Owner& owner, int goalID) {
  const network::TAchievement* goal = owner.GoalRecord(goalID);
  return goal && goal->state() >= ResourceAchievement::State::COMPLETED;
}
