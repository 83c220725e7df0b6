/*
 * Checks what an offer costs and whether a player may buy it. PriceOf reads the price from the row
 * alone, or from prices handed in beside it, while MayBuy weighs the row against the player's
 * records and a given moment. A refusal carries a text key or none, and where several reasons
 * hold, the tests fix which one is named.
 */
#include "rules/Offers.h"

#include "Someone.h"
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"

namespace {

// A fixed day, so that the dates in the rows and the day in the buy counter can be compared with
// it.
constexpr DateTime now = std::chrono::sys_days(std::chrono::year(2026) / 6 / 17);

// The relic ticket goes before the store, the store before rubies, and rubies before coins. A
// CashPrice of 0 gives way to a Price, and on its own means free, or an advert under AD_SHOP. A
// SilkPrice of 0 does not give way: the price is then 0 silk, not 5 coins.
TEST(Offers, CostWhatComesFirstInTheRow) {
  const struct {
    const char* row;
    Price::Kind kind;
    int currencyID = 0;
    int64_t amount = 0;
  } cases[] = {{"<Item Price='5' CashPrice='3' SpawnRelicTicketPrice='2' RealPrice='9'/>", Price::CURRENCY,
                ItemIDs::SPAWN_RELIC_TICKET, 2},
               {"<Item Price='5' CashPrice='3' RealPrice='9'/>", Price::STORE},
               {"<Item Price='5' CashPrice='3'/>", Price::CURRENCY, ItemIDs::RUBY, 3},
               {"<Item Price='5' CashPrice='0'/>", Price::CURRENCY, ItemIDs::COIN, 5},
               {"<Item CashPrice='0'/>", Price::FREE},
               {"<Item CashPrice='0' Tags='AD_SHOP'/>", Price::ADVERT},
               {"<Item Price='5' SilkPrice='0'/>", Price::CURRENCY, ItemIDs::SILK, 0},
               {"<Item Type='RECIPE'><MaterialItem ID='7'/></Item>", Price::MATERIAL, 7, 1},
               {"<Item/>", Price::NONE}};
  for (auto& one : cases) {
    const Price price = PriceOf(*Row<ResourceItem>(one.row));
    EXPECT_EQ(std::tuple(price.kind, price.currencyID, price.amount), std::tuple(one.kind, one.currencyID, one.amount))
        << one.row;
  }
  // Prices handed in replace those of the row: its 3 rubies are gone because cashPrice is 0, which
  // leaves 200 coins instead of 5.
  const Price given = PriceOf(*Row<ResourceItem>("<Item Price='5' CashPrice='3'/>"), {.price = 200, .cashPrice = 0});
  EXPECT_EQ(std::pair(given.currencyID, given.amount), std::pair(int(ItemIDs::COIN), int64_t(200)));
}

TEST(Offers, SayWhyTheyCannotBeBought) {
  Someone me;
  me.player.mutable_public_()->set_level(20);
  me.player.mutable_private_()->set_game_money(Constants::MAX_GAME_MONEY);
  me.Own(3).set_count(1);
  // The counter of purchases of item 9: param1 holds the day, written as year, month and day, and
  // param2 how many were bought on it. With 2 bought today, a DailyLimit of 3 lets one more
  // through and a limit of 2 none.
  auto& bought = me.Own(ItemIDs::DAILY_BUY_LIMIT_0 + 9);
  bought.set_param1(20260617);
  bought.set_param2(2);
  // An AD_SHOP item counts in its own record instead, so item 4 gets a copy. The reference stays
  // valid although Own may insert here, since a std::map does not move its entries.
  me.Own(4) = bought;
  me.Own(5).set_param1(1);
  me.Own(ItemIDs::VIP_POINT).set_level(2);
  me.goals[6].set_state(ResourceAchievement::State::COMPLETED);
  // The player has level 20, which sets the MaxLevel cases apart: a limit of 5 refuses only where
  // the row gives something with AddItem. Under INVENTORY_ITEM that limit does not stop the
  // purchase, unless USE_IMMEDIATE is there too. DependentItemIDs='8,3' fails although 3 is owned,
  // so both are needed.
  const std::pair<const char*, const char*> cases[] = {
      {"<Item ID='9'/>", ""},
      {"<Item ID='9' MinLevel='21'/>", "Item_LevelLimit"},
      {"<Item ID='9' MaxLevel='5'/>", ""},  // the thing's own
      {"<Item ID='9' MaxLevel='5'><AddItem ID='1'/></Item>", "Item_MaxLevelLimit"},
      {"<Item ID='9' DailyLimit='3'/>", ""},
      {"<Item ID='9' DailyLimit='2' WeeklyLimit='7'/>", "Item_DailyLimit"},
      {"<Item ID='9' DailyLimit='2' MinLevel='21'/>", "Item_LevelLimit"},  // waiting for tomorrow would not help
      {"<Item ID='3' Tags='ONLY_ONCE' MinLevel='21'/>", "Item_OnlyOnce"},
      {"<Item ID='9' UntilAt='2026-06-16'/>", "-"},
      {"<Item ID='9' StartAt='2026-06-18'/>", "-"},
      {"<Item ID='9' MinWorldLevel='1'/>", "Item_WorldLevelLimit"},
      {"<Item ID='9' MinRealmLevel='1'/>", "Item_RealmLevelLimit"},
      {"<Item ID='9' MinVIPPointLevel='2'/>", ""},
      {"<Item ID='9' MinVIPPointLevel='3'/>", "Item_VIPLimit"},
      {"<Item ID='9' DependentItemIDs='8,3'/>", "Item_DependentLimit"},
      {"<Item ID='9' AvailableAchievementID='6'/>", ""},
      {"<Item ID='9' AvailableAchievementID='7'/>", "-"},
      {"<Item ID='9' DisableAchievementID='6'/>", "-"},
      {"<Item ID='9' Type='AVATAR' ParentID='3'/>", ""},
      {"<Item ID='9' Type='AVATAR' ParentID='8'/>", "-"},  // a look for a character that is not there
      {"<Item ID='3' Tags='ONCE_PER_DAYS'/>", "-"},
      {"<Item ID='3' MaxCount='2'/>", ""},
      {"<Item ID='3' MaxCount='1'/>", "Item_Full"},
      {"<Item ID='4' Tags='AD_SHOP' MaxCount='3'/>", ""},
      {"<Item ID='4' Tags='AD_SHOP' MaxCount='2'/>", "Item_DailyLimit"},
      {"<Item ID='5' Type='SEASON_PASS'/>", "Item_OnlyOnce"},
      {"<Item ID='9'><AddItem ID='-1'/></Item>", "Item_Full"},  // the purse holds no more coins
      {"<Item ID='9'><AddItem ID='-1'/><AddItem ID='-2'/></Item>", ""},
      {"<Item ID='9' Tags='INVENTORY_ITEM' MaxLevel='5'><AddItem ID='1'/></Item>", ""},
      {"<Item ID='9' Tags='INVENTORY_ITEM,USE_IMMEDIATE' MaxLevel='5'><AddItem ID='1'/></Item>", "Item_MaxLevelLimit"}};
  for (auto [row, reason] : cases) {  // "-" is a refusal without words
    const Verdict verdict = MayBuy(me, *Row<ResourceItem>(row), now);
    // The condition covers both operands of the ||, so a granted purchase yields its empty key and
    // only a refusal without a key becomes "-".
    EXPECT_EQ(verdict || !verdict.textKey.empty() ? verdict.textKey : "-", reason) << row;
  }
  // Two more on top of the two already bought would make 4, over the limit of 3.
  EXPECT_FALSE(MayBuy(me, *Row<ResourceItem>("<Item ID='9' DailyLimit='3'/>"), now, 2));
}

}  // namespace
