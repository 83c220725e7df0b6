// Every row is bought, made, used, raised and claimed: whatever comes or rises by that counts for the goals about it.
#include <map>

#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "rules/LevelUp.h"
#include "rules/Offers.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "tests/Playing.h"

namespace {

using Amounts = std::map<int, int64_t>;  // by data id

Amounts got;
int raised = 0;
const DeedListeners listeners{{Tag::ACH_GOT_ITEM, [](Account&, const Deed& deed) { got[deed.what] += deed.count; }},
                              {Tag::ACH_LEVEL_UP_ITEM, [](Account&, const Deed&) { raised++; }}};

// The record of an offer says how often it was taken, and a clan's goods are nobody's own.
bool IsOwn(const ResourceItem& row) {
  using enum ItemType;
  constexpr ItemType counters[] = {SYSTEM, SET, RECIPE, SEASON_PASS, EVENT_PASS};
  return std::ranges::count(counters, row.type) == 0 && !row.ContainsTag(Tag::CLAN_ITEM);
}

template <class Request>
bool Try(const Request& request, const std::string& way, int raisedID = 0) {
  Account& me = MyAccount();
  const network::TPlayer before = me.PlayerRecord();
  got.clear();
  raised = 0;
  const bool worked = Ask(request).status() >= 0;
  Amounts more;
  std::map<int64_t, int> levels;
  for (const network::TItem& item : before.private_bag().items()) {
    more[item.data_id()] -= GetItemCount(item);
    levels[item.id()] = item.level();
  }
  for (const network::TItem& item : me.PlayerRecord().private_bag().items()) {
    more[item.data_id()] += GetItemCount(item);
    if (item.data_id() == raisedID && levels.contains(item.id()))
      EXPECT_LE(item.level() - levels[item.id()], raised) << way;
  }
  more[ItemIDs::COIN] += me.PlayerRecord().private_().game_money() - before.private_().game_money();
  more[ItemIDs::RUBY] += me.PlayerRecord().private_().cash_money() - before.private_().cash_money();
  for (auto [id, count] : more) {
    const ResourceItem* row = ResourceItem::Get(id);
    if (row && IsOwn(*row)) EXPECT_LE(count, got[id]) << way << " brings " << row->name;
  }
  return worked;
}

TEST(Goals, CountWhateverIsGotOrRaisedHoweverItComes) {
  Session game({.as = "veteran+clanMaster"});
  std::map<std::string, int> worked;
  for (const ResourceItem* row : ResourceManager::Get().Items()) {
    const std::string name = std::to_string(row->id) + " " + row->name;
    network::BuyCashItem buy;
    buy.set_item_id(row->id);
    if (const Price price = PriceOf(*row); row->buyable && price.kind != Price::STORE) {
      if (price.currencyID) Give(MyAccount(), price.currencyID, price.amount);
      worked["bought"] += Try(buy, "buying " + name);
    }
    network::CreateItem make;
    make.set_item_data_id(row->id);
    if (row->type == ItemType::RECIPE) {
      for (const MaterialItem& material : row->materialItems) Give(MyAccount(), material.id, material.count);
      worked["made"] += Try(make, "making " + name);
    }
    const network::TItem* own = nullptr;
    for (int step = 0; step < 2; step++) {  // the first one may begin its record
      network::LevelUpItem raise;
      own = MyAccount().FindItemByDataID(row->id);
      own ? raise.set_item_id(own->id()) : raise.set_item_data_id(row->id);
      for (auto [id, count] : LevelUpBill(*row, own ? own->level() : 1))
        if (id) Give(MyAccount(), id, count);
      worked["raised"] += Try(raise, "raising " + name, row->id);
    }
    if (!own) continue;
    network::UseCashItem use;
    use.set_item_id(own->id());
    worked["used"] += Try(use, "using " + name);
  }
  for (const ResourceAchievement* goal : ResourceManager::Get().Achievements()) {
    if (goal->IsMission() && goal->type == AchievementType::MISSION_SUB) continue;
    AchievementOf(MyAccount(), goal->id).set_state(GoalState::COMPLETED);
    network::GetAchievementReward claim;
    claim.set_id(goal->id);
    worked["claimed"] += Try(claim, "claiming " + std::to_string(goal->id) + " " + goal->name);
  }
  for (auto [way, times] : worked) EXPECT_GT(times, 50) << way;
}

}  // namespace
