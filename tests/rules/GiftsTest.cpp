#include "rules/Gifts.h"

#include "../data/Rows.h"
#include "Someone.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "rules/Periods.h"

namespace {

const DateTime today = std::chrono::sys_days{std::chrono::year{2026} / 6 / 17}, tomorrow = today + std::chrono::days(1);

TEST(Gifts, GoToEachFriendOnceAndToAFewADay) {
  auto day = Row<ResourceItem>("<Item ID='1' Param3='2'/>");
  Someone me;
  network::TItem& record = me.Own(1);
  record.set_param1(NumberOf(Period::DAY, today));
  record.mutable_option()->add_player_ids(5);
  EXPECT_EQ(MayGift(me, *day, 5, today).status, StatusCode::SEND_ITEM_PLAYER_DUPLICATED);
  EXPECT_TRUE(MayGift(me, *day, 6, today));
  record.mutable_option()->add_player_ids(6);
  EXPECT_EQ(MayGift(me, *day, 7, today).status, StatusCode::SEND_TOO_MANY_ITEMS);
  EXPECT_TRUE(MayGift(me, *day, 5, tomorrow));
}

TEST(Gifts, ForWhoHasBroughtAPlayerBeginAtALevel) {
  LoadTables({{"GameData", "<Int Key='NameInviterMinLevel'>10</Int>"}});
  Someone me;
  for (int level : {9, 10}) {
    me.player.mutable_public_()->set_level(level);
    EXPECT_EQ(bool(MayNameInviter(me)), level == 10);
  }
}

TEST(Gifts, OfOtherItemsGoByTheStepWithinTheDaysLimit) {
  LoadTables({{"Items", "<Item ID='2' Sendable='true' SendUnitCount='5' SendDailyLimit='10'/>"}});
  const ResourceItem& tonic = *ResourceItem::Get(2);
  Someone me;
  me.Own(2).set_count(4);
  EXPECT_EQ(MaySend(me, tonic, today).textKey, "Popup_SendGift_Toast_NotEnoughItem");
  me.Own(2).set_count(5);
  EXPECT_TRUE(MaySend(me, tonic, today));
  network::TItem& sent = me.Own(ItemIDs::DAILY_SEND_LIMIT_0 + 2);
  sent.set_param1(NumberOf(Period::DAY, today));
  sent.set_param2(6);
  EXPECT_EQ(MaySend(me, tonic, today).textKey, "Popup_SendGift_Toast_DailyLimit");
  EXPECT_TRUE(MaySend(me, tonic, tomorrow));
}

}  // namespace
