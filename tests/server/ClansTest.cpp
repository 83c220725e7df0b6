// What clans earn, by a few rows.
#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "net/messages/clans.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/rankings.pb.h"
#include "server/accounts.pb.h"
#include "server/world/clan/Clans.h"

using namespace network;

namespace {

using ClanServer = WorldFixture;

// Two members each own a lantern worth 50 percent, so together they add 100 percent. The first 9
// wishes count plainly and leave 9 of the 27 needed. The next 9 count as 18, and 9 + 18 = 27
// reaches level 2 with nothing left over.
TEST_F(ClanServer, WishesCountMoreWithEachMembersBonus) {
  constexpr int lantern = 3;
  StartWith(R"(<Item ID="-50" Tags="WISH" RequiredEXP="27,40"/> <Item ID="3" Tags="CLAN" BonusPercent="50"/>)");
  KeptClan& clan = FoundClan(Me(), {});
  Account& other = servers->accounts.Create("other", 1);
  Enrol(other, clan);
  // The rows build on each other: the clan keeps the wishes of the first row when the second
  // begins, so their order matters. The ranking score holds the whole sum, 27, while the
  // experience within the level has gone back to 0.
  for (auto [hasBonuses, level, exp, score] : {std::tuple(false, 1, 9, 9), {true, 2, 0, 27}}) {
    // Both members must have the lantern before the wishes of this row are given, since the bonus
    // is applied to wishes as they come in.
    if (hasBonuses) Give(Me(), lantern), Give(other, lantern);
    Give(Me(), ItemIDs::CLAN_WISH, 9);
    EXPECT_EQ(std::pair(clan.record().wish_level(), clan.record().wish_exp()), std::pair(level, exp));
    EXPECT_EQ(Ask<GetRankings>("type: {}", RankingIDs::CLAN_WISH).rankings(0).score(), score);
  }
}

// The thresholds are spent one after the other: 99 leaves the clan at level 1, one more makes 100
// and level 2, and another 50 makes level 3. Level 1 gives one ember and level 2 five, so the
// count goes from 1 to 6. No gift group names level 3, so it stays at 6, and the offer is also
// closed again, as it is for level 2 alone.
TEST_F(ClanServer, ItsLevelGrowsByContributionsAndDecidesAboutGiftsAndOffers) {
  constexpr int ember = 2;
  StartWithTables({{"Items", R"(<Item ID="2"/> <Item ID="-15"/> <Item ID="180003">
                        <AddItemGroup ID="1" Level="1"> <AddItem ID="2"/> </AddItemGroup>
                        <AddItemGroup ID="2" Level="2"> <AddItem ID="2" Count="5"/> </AddItemGroup> </Item>
                        <Item ID="7" Tags="CLAN_SHOP" Buyable="true" Price="1" MinClanLevel="2" MaxClanLevel="2"/>)"},
                   {"GameData", R"(<IntArray Key="ClanEXPs">100,50,900</IntArray>)"}});
  FoundClan(Me(), {});
  double now = wednesday;
  for (auto [contribution, embers, sells] : {std::tuple(99, 1, false), {1, 6, true}, {50, 6, false}}) {
    Give(Me(), ItemIDs::CLAN_CONTRIBUTION, contribution);
    // The second attendance on the same day must give nothing; if it did, the first row would
    // count 2 embers instead of 1.
    for (int i = 0; i < 2; i++) Ask<ClanAttendance>("");
    EXPECT_EQ(Count(ember), embers);
    EXPECT_EQ(Ask<BuyCashItem>("item_id: 7").status() == StatusCode::SUCCESS, sells);
    // Attendance is counted by the day, so without this step the second row could not receive its
    // five embers.
    StopClock(now += day);
  }
  // The player's own contribution is the plain sum 99 + 1 + 50 and is not reduced when the clan
  // rises a level.
  EXPECT_EQ(Me().Player().public_().clan_contribution(), 150);
}

// The embers are given to the player but, being tagged as a clan item, are counted in the clan's
// stock, which also pays for the stat. From 50 the first step takes 5 and the second 7, leaving 45
// and then 38.
TEST_F(ClanServer, ItsStatsCostMoreWithEachLevelAndGiveThatBack) {
  constexpr int stat = 8, ember = 2;
  StartWith(R"(<Item ID="2" Tags="CLAN_ITEM"/>
    <Item ID="8" Type="CLAN_MASTER_STAT" Tags="CLIENT_STAT_NORMAL" MaxLevel="3" LevelUpItemID="2" LevelUpCount="5,7,9"/>
    <Item ID="9" Type="SET" Buyable="true" CashPrice="30"> <AddItem ID="10"/> </Item>
    <Item ID="10" Tags="UTILITY_RESET_STATS"/>)");
  KeptClan& clan = FoundClan(Me(), {});
  Give(Me(), ember, 50);
  // The third row repeats the second because the stat is already at its MaxLevel of 3: asking
  // again must neither raise it nor take the 9 embers listed last.
  for (auto [level, embers] : {std::pair(2, 45), {3, 38}, {3, 38}}) {
    Ask<LevelUpItem>("item_data_id: {}", stat);
    EXPECT_EQ(std::pair(StockOf(clan, stat).level(), StockOf(clan, ember).count()), std::pair(level, embers));
  }
  // Read before the purchases, so that the last check sees just what the two resets cost.
  const int64_t rubies = Count(ItemIDs::RUBY);
  for (int i = 0; i < 2; i++) Ask<BuyCashItem>("item_id: 9");
  // The reset puts the stat back to level 1 and returns the 5 + 7 embers it had used: 38 + 12 =
  // 50.
  EXPECT_EQ(std::pair(StockOf(clan, stat).level(), StockOf(clan, ember).count()), std::pair(1, 50));
  // Two purchases were asked for, but just one price of 30 is gone: a reset of stats that are
  // already at their start is refused before it is paid.
  EXPECT_EQ(Count(ItemIDs::RUBY), rubies - 30) << "the second time there is nothing to give back";
}

// Each refusal has a single cause. Without experience the clan has one seat, which its master
// takes. With 100 it is at level 2 and has two, so the next rows can fail by level or power alone.
TEST_F(ClanServer, TakesWhoIsStrongEnoughWhileItHasSeats) {
  StartWithTables({{"GameData", R"(<Int Key="ClanSeats">1</Int> <Int Key="ClanSeatsPerLevel">1</Int>
                        <IntArray Key="ClanEXPs">100,900</IntArray>)"}});
  // Somebody else founds the clan, so that the asking player is still free to join one.
  KeptClan& clan = FoundClan(servers->accounts.Create("master", 1), {});
  const struct {
    int level, power, exp, status;
  } cases[] = {{1, 0, 0, StatusCode::CLAN_FULL},
               {2, 0, 100, StatusCode::NOT_ENOUGH_LEVEL},
               {1, 1'000'000, 100, StatusCode::NOT_ENOUGH_POWER},
               {1, 0, 100, StatusCode::SUCCESS}};
  // The row that succeeds has to be the last, because it takes the second seat and makes the
  // player a member; any row after it would be refused for another reason.
  for (auto [level, power, exp, status] : cases) {
    clan.mutable_record()->set_min_level(level);
    clan.mutable_record()->set_min_power(power);
    clan.mutable_record()->set_exp(exp);
    EXPECT_EQ(Ask<JoinClan>("id: {}", clan.record().id()).status(), status);
  }
}

// The request is made once and answered twice. A refusal for want of seats must therefore leave it
// standing, or the second answer, given when 100 experience has brought a second seat, would find
// nothing to allow.
TEST_F(ClanServer, AdmitsWhoHasAskedOnceItHasASeat) {
  StartWithTables({{"GameData", R"(<Int Key="ClanSeats">1</Int> <Int Key="ClanSeatsPerLevel">1</Int>
                        <IntArray Key="ClanEXPs">100,900</IntArray>)"}});
  KeptClan& clan = FoundClan(Me(), {});
  Account& asker = servers->accounts.Create("asker", 1);
  AddRequest(asker, clan);
  for (auto [exp, status] : {std::pair(0, StatusCode::CLAN_FULL), {100, StatusCode::SUCCESS}}) {
    clan.mutable_record()->set_exp(exp);
    EXPECT_EQ(Ask<AllowJoinRequest>("player_id: {} allow: true", asker.Player().id()).status(), status);
    // Checked in both rows: a refused admission must not have made the asker a member in passing.
    EXPECT_EQ(ClanOf(asker) != nullptr, status == StatusCode::SUCCESS);
  }
}

// The limit is on check-ins in a day, not on present members. On the first day one guest and the
// player fill the two places. On the second, two guests have used both, so the player is refused
// although nobody else is in the clan any more.
TEST_F(ClanServer, ChecksInNoMoreThanItHasSeatsForWhoeverPassesThrough) {
  StartWithTables({{"GameData", R"(<Int Key="ClanSeats">2</Int>)"}, {"Items", R"(<Item ID="2"/> <Item ID="180003">
                        <AddItemGroup ID="1" Level="1"> <AddItem ID="2"/> </AddItemGroup> </Item>)"}});
  KeptClan& clan = FoundClan(Me(), {});
  double now = wednesday;
  for (auto [guests, status] : {std::pair(1, StatusCode::SUCCESS), {2, StatusCode::CANNOT_DO_NOW}}) {
    for (int i = 0; i < guests; i++) {
      // The name joins the row's number and the guest's, as in "2 0" and "2 1", so no guest of one
      // row is the same account as one of another.
      Account& guest = servers->accounts.Create(fmt::format("{} {}", guests, i), 1);
      Enrol(guest, clan);
      Attend(guest);
      // Leaving frees the seat for the next guest but must not free the check-in that was made
      // with it.
      Dismiss(guest);
    }
    EXPECT_EQ(Ask<ClanAttendance>("").status(), status);
    StopClock(now += day);
  }
}

// Who has no raid score leaves without a mark, and who has scored 5 is left holding exactly one
// week limit. The mark is on the member's account, so it goes along to the next clan.
TEST_F(ClanServer, RaidsOnlyWithOneInAWeekAlsoAfterHavingBeenExpelled) {
  StartWith(R"(<Item ID="-41"/>)");
  KeptClan& clan = FoundClan(Me(), {});
  for (int score : {0, 5}) {
    Account& member = servers->accounts.Create(std::to_string(score), 1);
    Enrol(member, clan);
    if (score > 0) Give(member, ItemIDs::CLAN_RAID_SCORE, score);
    EXPECT_EQ(Ask<KickClanPlayer>("player_id: {}", member.Player().id()).status(), StatusCode::SUCCESS);
    EXPECT_EQ(CountOf(member, ItemIDs::CLAN_WEEK_LIMIT), score > 0);
  }
}

// All three clans have free seats, so what hides two of them from the joinable search is their own
// terms: one asks for level 2 and the other is private. An open search still lists all three.
TEST_F(ClanServer, TellsStrangersNoNoticeAndOffersOnlyWhatTheyMayJoin) {
  StartWithTables({{"GameData", R"(<Int Key="ClanSeats">5</Int>)"}});
  std::vector<KeptClan*> clans;
  for (const char* master : {"one", "two", "three"})
    clans.push_back(&FoundClan(servers->accounts.Create(master, 1), {}));
  clans[0]->mutable_record()->set_notice("At the bridge, at nine");
  clans[1]->mutable_record()->set_min_level(2);
  clans[2]->mutable_record()->set_join_type(ClanJoinType::PRIVATE);
  auto read = [&] { return Ask<GetClan>("clan_id: {}", clans[0]->record().id()).clan().notice(); };
  auto found = [&](bool onlyJoinable) { return Ask<SearchClans>("only_joinable: {}", onlyJoinable).clans_size(); };
  EXPECT_EQ(read(), "");
  EXPECT_EQ(std::pair(found(false), found(true)), std::pair(3, 1));
  EXPECT_EQ(Ask<JoinClan>("id: {}", clans[0]->record().id()).status(), StatusCode::SUCCESS);
  // The same question as before now shows the notice, since the player has become a member in
  // between.
  EXPECT_EQ(read(), "At the bridge, at nine");
}

TEST_F(ClanServer, IsLedByTheNextInRankWhenItsMasterIsGone) {
  StartWithTables({{"GameData", R"(<Int Key="ClanSeats">5</Int>)"}});
  Account& master = servers->accounts.Create("master", 1);
  KeptClan& clan = FoundClan(master, {});
  Ask<JoinClan>("id: {}", clan.record().id());
  // Makes sure that the lead really passes on later and was not held from the start.
  EXPECT_NE(RoleOf(Me()), ClanRole::MASTER);
  servers->accounts.Delete(master);
  EXPECT_EQ(RoleOf(Me()), ClanRole::MASTER);
}

// Without its login an account counts as gone after the restart. The first clan still has a
// member, who must take over; the second has nobody left and must not be kept as an empty clan.
TEST_F(ClanServer, NoneIsLeftWithoutAMasterByAnOlderSave) {
  StartWith("");
  Enrol(Me(), FoundClan(servers->accounts.Create("gone", 1), {}));
  FoundClan(servers->accounts.Create("gone too", 1), {});
  // The logins are cleared in the records themselves, past the usual deletion, which would have
  // settled the clans at once.
  for (const char* gone : {"gone", "gone too"}) servers->accounts.Find(gone, 1)->Record().clear_login();
  Restart();
  EXPECT_EQ(RoleOf(Me()), ClanRole::MASTER);
  EXPECT_TRUE(std::ranges::none_of(AllClans(servers->accounts),
                                   [&](auto& clan) { return MembersOf(servers->accounts, clan).empty(); }));
}

}  // namespace
