#include "rules/Offers.h"

#include "Someone.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"

namespace {

constexpr DateTime now = std::chrono::sys_days(std::chrono::year(2026) / 6 / 17);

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
               {"<Item/>", Price::NONE}};
  for (auto& one : cases) {
    const Price price = PriceOf(*Row<ResourceItem>(one.row));
    EXPECT_EQ(std::tuple(price.kind, price.currencyID, price.amount), std::tuple(one.kind, one.currencyID, one.amount))
        << one.row;
  }
}

TEST(Offers, SayWhyTheyCannotBeBought) {
  Someone me;
  me.player.mutable_public_()->set_level(20);
  me.Own(3).set_count(1);
  auto& bought = me.Own(ItemIDs::DAILY_BUY_LIMIT_0 + 9);
  bought.set_param1(20260617);
  bought.set_param2(2);
  const std::pair<const char*, const char*> cases[] = {
      {"<Item ID='9'/>", ""},
      {"<Item ID='9' MinLevel='21'/>", "Item_LevelLimit"},
      {"<Item ID='9' MaxLevel='5'/>", ""},  // the thing's own
      {"<Item ID='9' MaxLevel='5'><AddItem ID='1'/></Item>", "Item_MaxLevelLimit"},
      {"<Item ID='9' DailyLimit='3'/>", ""},
      {"<Item ID='9' DailyLimit='2' WeeklyLimit='7'/>", "Item_DailyLimit"},
      {"<Item ID='9' DailyLimit='2' MinLevel='21'/>", "Item_LevelLimit"},  // waiting for tomorrow would not help
      {"<Item ID='3' Tags='ONLY_ONCE'/>", "Item_Owned"},
      {"<Item ID='9' UntilAt='2026-06-16'/>", "Item_SoldOut"}};
  for (auto [row, reason] : cases) EXPECT_EQ(MayBuy(me, *Row<ResourceItem>(row), now).textKey, reason) << row;
  EXPECT_FALSE(MayBuy(me, *Row<ResourceItem>("<Item ID='9' DailyLimit='3'/>"), now, 2));
}

}  // namespace
