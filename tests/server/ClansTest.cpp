// What clans earn, by a few rows.
#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "net/messages/clans.pb.h"
#include "server/world/clan/Clans.h"

using namespace network;

namespace {

using ClanServer = WorldFixture;

TEST_F(ClanServer, WishesCountMoreWithEachMembersBonus) {
  constexpr int lantern = 3;
  StartWith(R"(<Item ID="-50" Tags="WISH" RequiredEXP="10,40"/> <Item ID="3" Tags="CLAN" BonusPercent="50"/>)");
  KeptClan& clan = FoundClan(Me(), {});
  Account& other = servers->accounts.Create("other", 1);
  Enrol(other, clan);
  for (auto [bonuses, level, exp] : {std::tuple(0, 1, 9), {2, 2, 17}}) {
    if (bonuses > 0) Give(Me(), lantern), Give(other, lantern);
    Give(Me(), ItemIDs::CLAN_WISH, 9);
    EXPECT_EQ(std::pair(clan.record().wish_level(), clan.record().wish_exp()), std::pair(level, exp));
  }
}

TEST_F(ClanServer, AttendancePaysOnceADayByTheClansLevel) {
  constexpr int ember = 2;
  StartWithTables({{"Items", R"(<Item ID="2"/> <Item ID="180003">
                        <AddItemGroup ID="1" Level="1"> <AddItem ID="2"/> </AddItemGroup>
                        <AddItemGroup ID="2" Level="2"> <AddItem ID="2" Count="5"/> </AddItemGroup> </Item>)"},
                   {"GameData", R"(<IntArray Key="ClanEXPs">100,900</IntArray>)"}});
  KeptClan& clan = FoundClan(Me(), {});
  double now = wednesday;
  for (auto [exp, embers] : {std::pair(99, 1), {100, 6}}) {
    clan.mutable_record()->set_exp(exp);
    for (int i = 0; i < 2; i++) Ask<ClanAttendance>("");
    EXPECT_EQ(Count(ember), embers);
    StopClock(now += day);
  }
}

}  // namespace
