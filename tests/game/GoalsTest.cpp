// Every row is bought, made, used, raised and claimed: whatever comes or rises by that counts for the goals about it.
#include <fmt/format.h>

#include <map>

#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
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
  constexpr ItemType offers[] = {SET, RECIPE, SEASON_PASS, EVENT_PASS};
  const bool isNote = row.id == ItemIDs::MISSION_DAILY_LIMIT || row.id == ItemIDs::DAMAGE_SKIN_0;
  return !isNote && std::ranges::count(offers, row.type) == 0 && !row.ContainsTag(Tag::CLAN_ITEM);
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
  Account& me = MyAccount();
  std::map<std::string, int> worked;
  auto give = [&](int id, int64_t count) { id ? void(Give(me, id, count)) : void(); };

  for (const ResourceItem* row : ResourceManager::Get().Items()) {
    const std::string name = fmt::format(" {} {}", int(row->id), row->name);
    if (const Price price = PriceOf(*row); row->buyable && price.kind != Price::STORE) {
      give(price.currencyID, price.amount);
      network::BuyCashItem buy;
      buy.set_item_id(row->id);
      worked["buying"] += Try(buy, "buying" + name);
    }
    if (row->type == ItemType::RECIPE) {
      for (const MaterialItem& material : row->materialItems) give(material.id, material.count);
      network::CreateItem make;
      make.set_item_data_id(row->id);
      worked["making"] += Try(make, "making" + name);
    }
    for (int step = 0; step < 2; step++) {  // the first one may begin its record
      const network::TItem* own = me.FindItemByDataID(row->id);
      for (auto [id, count] : LevelUpBill(*row, own ? own->level() : 1)) give(id, count);
      network::LevelUpItem raise;
      own ? raise.set_item_id(own->id()) : raise.set_item_data_id(row->id);
      worked["raising"] += Try(raise, "raising" + name, row->id);
    }
    if (const network::TItem* own = me.FindItemByDataID(row->id)) {
      network::UseCashItem use;
      use.set_item_id(own->id());
      worked["using"] += Try(use, "using" + name);
    }
  }
  for (const ResourceAchievement* goal : ResourceManager::Get().Achievements()) {
    AchievementOf(me, goal->id).set_state(GoalState::COMPLETED);
    network::GetAchievementReward claim;
    claim.set_id(goal->id);
    worked["claiming"] += Try(claim, fmt::format("claiming {} {}", int(goal->id), goal->name));
  }
  for (auto [way, times] : worked) EXPECT_GT(times, 50) << way;
}

}  // namespace
