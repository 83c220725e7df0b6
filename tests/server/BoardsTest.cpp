// Residents, scores and what is counted together.
#include <set>

#include "WorldFixture.h"
#include "core/RankingIDs.h"
#include "net/messages/clans.pb.h"
#include "net/messages/notices.pb.h"
#include "server/model/Scores.h"
#include "server/model/Variables.h"
#include "server/world/account/Residents.h"

using namespace network;

namespace {

using Boards = WorldFixture;

TEST_F(Boards, ResidentsMoveInOnceAndFillTheBoards) {
  StartWithContent();
  Restart();
  std::vector<Account*> residents = Residents(*servers);
  ASSERT_EQ(residents.size(), 30u);
  EXPECT_EQ(servers->accounts.All().size(), 31u);
  EXPECT_FALSE(IsResident(Me()));
  const TPlayer& strongest = residents.back()->Player();
  EXPECT_GT(std::ranges::count_if(strongest.clothes().equipments(), [](auto& piece) { return piece.level() > 3; }), 6);

  Ask<Signup>("name: 'Somebody'");
  auto board = Ask<GetRankings>("type: {}", RankingIDs::PLAYER_POWER);
  EXPECT_EQ(board.my_rank(), 31);
  EXPECT_GT(board.rankings(0).score_float(), 5 * board.my_ranking().score_float());
  EXPECT_FALSE(board.rankings(0).player().has_private_bag());
}

TEST_F(Boards, ScoresAreKeptByPeriod) {
  constexpr int fish = RankingIDs::EVENT_FISH;
  StartWithContent();
  Ask<Signup>("name: 'Somebody'");
  auto mine = [&](const char* period) { return Ask<GetRankings>("type: {} {}", 555, period).my_ranking().score(); };
  AddScore(Me(), 555, 10);
  StopClock(wednesday + day);
  AddScore(Me(), 555, 5);
  EXPECT_EQ(std::tuple(mine("daily: true"), mine("weekly: true"), mine("")), std::tuple(5, 15, 15));
  StopClock(wednesday + 7 * day);
  Restart();
  EXPECT_EQ(Ask<GetRankings>("type: 555 weekly: true").my_rank(), 0);
  RaiseScore(Me(), 555, 7);
  EXPECT_EQ(std::tuple(mine("weekly: true"), mine(""), ScoreOf(Me(), 555, Period::WEEK, 202525)),
            std::tuple(7, 15, 15));

  std::vector<Account*> others = Residents(*servers);
  for (auto [account, score] : {std::pair(others[0], 9'000'000), {others[1], 8'000'000}, {&Me(), 8'000'000}}) {
    SetScore(*account, fish, score);
  }
  auto alone = Ask<GetRankings>("type: {} only_my_ranking: true", fish);
  EXPECT_EQ(std::pair(alone.my_rank(), alone.rankings_size()), std::pair(2, 0)) << "equals share a place";
  for (Account* member : {others[1], &Me()}) member->Player().mutable_public_()->set_clan_id(4);
  EXPECT_EQ(Ask<GetRankings>("type: {} is_clan_rankings: true", fish).score_sum(), 16'000'000);
}

TEST_F(Boards, VariablesOfAClanAreForItsMembers) {
  StartWith("");
  AddToVariable(servers->accounts, ofAllPlayers, 1, 5'000'000'000);
  for (int64_t clanID : {4, 4, 5}) AddToVariable(servers->accounts, clanID, 1, 3);
  Me().Player().mutable_public_()->set_clan_id(4);
  Restart();
  auto shared = Ask<GetGlobvars>("ids: [2, 1]").values();
  EXPECT_EQ(std::pair(shared[0].value_long(), shared[1].value_long()), std::pair(0L, 5'000'000'000L));
  EXPECT_EQ(Ask<GetClanvars>("clan_id: 4 var_ids: 1").values(0).value_int(), 6);
  EXPECT_EQ(Ask<GetClanvars>("clan_id: 5 var_ids: 1").status(), StatusCode::NOT_JOINED_CLAN);
}

}  // namespace
