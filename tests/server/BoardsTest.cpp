// Residents, scores and what is counted together.

#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/clans.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/social.pb.h"
#include "server/model/Scores.h"
#include "server/model/Variables.h"
#include "server/model/model.pb.h"
#include "server/world/account/Residents.h"
#include "server/world/ranking/Ladder.h"
#include "server/world/ranking/ranking.pb.h"

using namespace network;

namespace {

using Boards = WorldFixture;

// After a restart there are 30 residents, and with the player's own account 31 in all. The list
// goes from weak to strong, so the last one is checked for good equipment and a high score.
TEST_F(Boards, ResidentsMoveInOnceAndFillTheBoards) {
  StartWithContent();
  Restart();
  std::vector<Account*> residents = Residents(*servers);
  ASSERT_EQ(residents.size(), 30u);
  EXPECT_EQ(servers->accounts.All().size(), 31u);
  EXPECT_FALSE(IsResident(Me()));
  const TPlayer& strongest = residents.back()->Player();
  EXPECT_GT(std::ranges::count_if(strongest.clothes().equipments(), [](auto& piece) { return piece.level() > 3; }), 6);

  // Finds the fish ranking by its rankingID. One star is for the iterator and one for the pointer
  // it leads to, and the content must have such a row, as the end is not checked.
  const ResourceItem& fish = **std::ranges::find(ResourceManager::Get().GetItemsByType(ItemType::RANKING),
                                                 int(RankingIDs::EVENT_FISH), &ResourceItem::rankingID);
  const float best = fish.param4.Get(1),
              score = float(*ScoreOf(*residents.back(), RankingIDs::EVENT_FISH, Period::DAY));
  EXPECT_TRUE(score > best / 2 && score <= best) << score;

  Ask<Signup>("name: 'Somebody'");
  auto board = Ask<GetRankings>("type: {}", RankingIDs::PLAYER_POWER);
  // A newcomer comes after the 30 residents.
  EXPECT_EQ(board.my_rank(), 31);
  EXPECT_GT(board.rankings(0).score_float(), 5 * board.my_ranking().score_float());
  // What is in another player's bag must not be sent along with the board.
  EXPECT_FALSE(board.rankings(0).player().has_private_bag());
}

// Goes through the ways to write a score and the periods in which it is read. AddScore sums up,
// and RaiseScore lifts a score but does not lower it.
TEST_F(Boards, ScoresAreKeptByPeriod) {
  constexpr int fish = RankingIDs::EVENT_FISH;
  StartWithContent();
  Ask<Signup>("name: 'Somebody'");
  auto mine = [&](const char* period) { return Ask<GetRankings>("type: {} {}", 555, period).my_ranking().score(); };
  AddScore(Me(), 555, 10);
  StopClock(wednesday + day);
  AddScore(Me(), 555, 5);
  // 10 on the first day and 5 on the next: the day has 5, the week and all time have 15.
  EXPECT_EQ(std::tuple(mine("daily: true"), mine("weekly: true"), mine("")), std::tuple(5, 15, 15));
  StopClock(wednesday + 7 * day);
  Restart();
  EXPECT_EQ(Ask<GetRankings>("type: 555 weekly: true").my_rank(), 0);
  RaiseScore(Me(), 555, 7);
  // In the new week 7 is the best so far, while all time keeps its 15. The week before can still
  // be read under its number, 202525.
  EXPECT_EQ(std::tuple(mine("weekly: true"), mine(""), ScoreOf(Me(), 555, Period::WEEK, 202525)),
            std::tuple(7, 15, 15));

  std::vector<Account*> others = Residents(*servers);
  for (auto [account, score] : {std::pair(others[0], 9'000'000), {others[1], 8'000'000}, {&Me(), 8'000'000}}) {
    SetScore(*account, fish, score);
  }
  // The stage weighs more than the time: stage 4 at second 30 beats stage 3 at second 10, which in
  // turn beats stage 3 at second 20.
  for (auto [account, stage, at] : {std::tuple(others[0], 3, 10), {others[1], 3, 20}, {others[2], 4, 30}})
    RaiseTimedScore(*account, 777, stage, uint32_t(wednesday) + uint32_t(at));
  EXPECT_GT(ScoreOf(*others[0], 777), ScoreOf(*others[1], 777)) << "who came first";
  EXPECT_GT(ScoreOf(*others[2], 777), ScoreOf(*others[0], 777));
  auto alone = Ask<GetRankings>("type: {} only_my_ranking: true", fish);
  // The player and one resident both have 8'000'000 behind a single 9'000'000, so both are second.
  // With only_my_ranking no lines of the board come along.
  EXPECT_EQ(std::pair(alone.my_rank(), alone.rankings_size()), std::pair(2, 0)) << "equals share a place";
  for (Account* member : {others[1], &Me()}) member->Player().mutable_public_()->set_clan_id(4);
  EXPECT_EQ(Ask<GetRankings>("type: {} is_clan_rankings: true", fish).score_sum(), 16'000'000);
}

// Scores count here as the board shows them, in whole thousands: 5'900 and 5'100 are equal and
// both first, the next is third, and 999 has no place. The third is paid from the group with ID 3.
TEST_F(Boards, AWeekIsPaidOnceByThePlacesThatItsBoardShows) {
  constexpr int board = RankingIDs::PLAYER_EXP;
  StartWith(R"(<Item ID="3"/> <Item ID="7" Type="RANKING" RankingID="2" Tags="WEEKLY">
      <AddItemGroup ID="1"> <AddItem ID="3" Count="9"/> </AddItemGroup>
      <AddItemGroup ID="3"> <AddItem ID="3" Count="4"/> </AddItemGroup> </Item>)");
  const struct {
    const char* name;
    int experience, place, prize;
  } racers[] = {{"gone", 90'000, 0, 0},
                {"first", 5'900, 1, 9},
                {"equal", 5'100, 1, 9},
                {"next", 1'000, 3, 4},
                {"new", 999, 0, 0}};
  std::vector<Account*> accounts;
  for (auto& one : racers) {
    accounts.push_back(&servers->accounts.Create(one.name, 1));
    accounts.back()->Player().mutable_public_()->set_name(one.name);
    AddScore(*accounts.back(), board, one.experience);
  }
  // Deleted with the best score of all, so it must neither hold a place nor get a prize.
  servers->accounts.Delete(*accounts[0]);
  for (size_t i = 1; i < std::size(racers); i++) EXPECT_EQ(PlaceOf(*accounts[i], board), racers[i].place);
  // Keeps the deleted account in memory, since its mailbox is read below.
  const std::shared_ptr<void> isStillHere = accounts[0]->use;
  // The clock goes ahead, back and ahead again over the same end of a week. Each winner must still
  // have just one mail.
  for (int week : {1, 0, 1, 2}) {  // the clock was ahead at first
    StopClock(wednesday + 7 * day * week);
    // Several turns, so that work a server does not do in its first turn is done as well.
    for (int i = 0; i < 5; i++) AdvanceClock(0.5), servers->Turn();
  }
  for (size_t i = 0; i < std::size(racers); i++) {
    const auto& mails = accounts[i]->Kept<TMailbox>().mails();
    EXPECT_EQ(mails.empty() ? 0 : mails[0].item().count(), racers[i].prize) << racers[i].name;
    EXPECT_EQ(mails.size(), racers[i].prize > 0);
  }
}

// The variables of all players and those of a clan share the number 1 but not the value. Two times
// 3 makes 6 for clan 4, and what went to clan 5 stays out of it.
TEST_F(Boards, VariablesOfAClanAreForItsMembers) {
  StartWith("");
  AddToVariable(servers->accounts, ofAllPlayers, 1, 5'000'000'000);
  for (int64_t clanID : {4, 4, 5}) AddToVariable(servers->accounts, clanID, 1, 3);
  Me().Player().mutable_public_()->set_clan_id(4);
  Restart();
  auto shared = Ask<GetGlobvars>("ids: [2, 1]").values();
  // The answer keeps the order of the request, a variable never set reads as 0, and 5'000'000'000
  // needs the long value.
  EXPECT_EQ(std::pair(shared[0].value_long(), shared[1].value_long()), std::pair(0L, 5'000'000'000L));
  EXPECT_EQ(Ask<GetClanvars>("clan_id: 4 var_ids: 1").values(0).value_int(), 6);
  // The player belongs to clan 4, so the other clan's values are refused.
  EXPECT_EQ(Ask<GetClanvars>("clan_id: 5 var_ids: 1").status(), StatusCode::NOT_JOINED_CLAN);
}

// Each round is one day against rivals with 30, 20 and 10. A score of 30 ties for first place and
// gets its prize, 25 and 15 are second and third and get that of the group with ID 3, and 5 is
// fourth and gets nothing.
TEST_F(Boards, PayTheirPlacesWhenTheDayIsOver) {
  constexpr int first = 2, upToThird = 3;
  StartWith(R"(<Item ID="7" Type="RANKING" Tags="DAILY" RankingID="555" Name="Carp">
      <AddItemGroup ID="1"> <AddItem ID="2" Count="9"/> </AddItemGroup>
      <AddItemGroup ID="3"> <AddItem ID="3"/> </AddItemGroup> </Item> <Item ID="2"/> <Item ID="3"/>)");
  // Ids and not pointers, because the server is restarted in each round.
  std::vector<int64_t> others;
  for (const char* name : {"a", "b", "c"}) others.push_back(servers->accounts.Create(name, 1).Player().id());
  double today = wednesday;
  for (auto [score, gift] : {std::pair(40, first), {30, first}, {25, upToThird}, {15, upToThird}, {5, 0}}) {
    for (int i = 0; i < 3; i++) AddScore(*servers->accounts.Find(others[size_t(i)]), 555, 30 - 10 * i);
    AddScore(Me(), 555, score);
    // Moving to the next day closes the board, so the scores of the following round start from
    // zero.
    StopClock(today += day);
    Restart();
    const auto read = Ask<ReadMail>("mail_id: -1");
    EXPECT_EQ(read.add_items().empty() ? 0 : read.add_items(0).data_id(), gift) << score;
  }
}

// The attacker counts as away and the defender as at home, and each moves by the row of the own
// tier. With 60 and 150 points a win gives 60 + 30 = 90 and 150 - 4 = 146, a defeat 60 - 20 = 40
// and 150 + 1 = 151. The gifts come from the attacker's tier.
TEST_F(Boards, AMatchMovesBothByTheirTiersAndPaysWhoAttacked) {
  StartWith(
      R"(<Item ID="-26" CashPrice="5" MaxCashPrice="9"> <Rank Level="1" MaxScore="99" AwayWinScore="30" AwayLoseScore="-20" HomeWinScore="10" HomeLoseScore="-5">
      <WinAddItem ID="2" Count="9"/> <LoseAddItem ID="2"/> </Rank>
    <Rank Level="2" MinScore="100" AwayWinScore="3" AwayLoseScore="-2" HomeWinScore="1" HomeLoseScore="-4"/> </Item>
    <Item ID="2"/>)");
  Account& defender = servers->accounts.Create("other", 1);
  for (auto [hasWon, mine, theirs, gifts, streak] :
       {std::tuple(true, 90, 146, 9, 1), {true, 90, 146, 9, 2}, {false, 40, 151, 1, 0}}) {
    // Both start each round from the same points, while the streak runs on through 1 and 2 and
    // falls to 0 with the defeat.
    SetRankPoint(Me(), 60);
    SetRankPoint(defender, 150);
    // Sets an end that is still 60 seconds off. After the match the next search must cost nothing
    // all the same.
    RecordOf(Me(), ItemIDs::RANK_HONOR).set_until_at(ServerSeconds() + 60);
    const Gifts given = SettleMatch(Me(), {}, defender, hasWon);
    EXPECT_EQ(std::pair(Me().Player().public_().rank_point(), defender.Player().public_().rank_point()),
              std::pair(mine, theirs));
    EXPECT_EQ(given.at(0).count(), gifts);
    EXPECT_EQ(Me().Kept<TLadder>().streak(), streak);
    EXPECT_EQ(GetSearchPrice(RowOf(ItemIDs::RANK_HONOR), RecordOf(Me(), ItemIDs::RANK_HONOR), ServerSeconds()), 0);
  }
  // 10 - 20 would be below zero, but the points stop at 1, because 0 stands for a player who is
  // not on the ladder.
  SetRankPoint(Me(), 10);
  SettleMatch(Me(), {}, defender, false);
  EXPECT_EQ(Me().Player().public_().rank_point(), 1) << "nobody falls off the ladder";
  Me().Player().mutable_public_()->clear_rank_point();  // the season has ended during the match
  // Even a win must not bring back a player whose points were cleared.
  SettleMatch(Me(), {}, defender, true);
  EXPECT_EQ(Me().Player().public_().rank_point(), 0);
}

}  // namespace
