#include "../../shell/ShellTest.h"
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "data/ResourceManager.h"
#include "features/ranking/RankingRules.h"
#include "game/tour/Raids.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/social.pb.h"
#include "net/records/Rankings.h"
#include "server/model/Scores.h"
#include "tests/Changed.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "ui/lists/UITabBar_Old.h"

using namespace SampleWorld;

namespace {

constexpr int thisWeek = 2600003, swiftest = 2600004;

const ResourceItem& Board(int id) { return *ResourceItem::Get(id); }

struct BoardRules : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Strings", R"(<String Key="Popup_Ranking_Floor">Floor {0}</String>)"}, {"Items", R"(
        <Item ID="1" Type="RANKING" RankingID="3" Tags="CLIENT_RANKING_GENERAL" Order="2"/>
        <Item ID="2" Type="RANKING" RankingID="103" Tags="CLIENT_RANKING_GENERAL" Order="1"/>
        <Item ID="3" Type="RANKING" Tags="CLIENT_RANKING_GENERAL" UntilAt="2020-01-01"/>
        <Item ID="4" Type="RANKING" Tags="CLIENT_RANKING_GENERAL" ChainID="9"/>
        <Item ID="5" Type="RANKING" RankingID="2" Tags="WEEKLY" StartAt="2025-06-11"/>
        <Item ID="6" Type="RANKING" RankingID="2" Tags="BIWEEKLY" StartAt="2025-06-11"/>
        <Item ID="7" Type="CLAN_RANKING" RankingID="301"/> <Item ID="8" Type="CLAN_RANKING" RankingID="301"/>)"}});
  }
};

TEST_F(BoardRules, ThoseOfTodayStandInTheirOrderAndThatOfClansLast) {
  EXPECT_EQ(IDsOf(ChooseBoards({})), (std::vector{2, 1, 7}));
}

TEST_F(BoardRules, WeeksBeginOnTheDayOfTheFirstOne) {  // it is Sunday, the 15th
  for (int board : {5, 6})                             // the two weeks have begun on the 4th
    EXPECT_EQ(DateManager::GetDate(Utility::FromSeconds(GetCountdownTarget(Board(board)).Time())), 20250618);
}

TEST_F(BoardRules, WithoutAPeriodThereIsNothingToWaitFor) {
  for (double fraction : {0.0002, 0.0004, 0.0006, 0.0008}) {
    const Changed clock(worldClock.ahead, fraction);
    EXPECT_FALSE(Utility::GetRankingResetTargetTimeAt(Board(1)).IsAhead());
  }
}

TEST_F(BoardRules, AFloorIsReadOutOfAScoreThatHoldsTheTimeToo) {
  network::TRanking row;
  row.set_score(7 * scoreUnit + 12345);
  EXPECT_EQ(DescribeScore(Board(2), row, 1).value, "Floor 7");
}

TEST(RankingBoards, ReadTheirScoresAndPeriods) {
  Session game;
  const struct {
    int board;
    int64_t score;
    int rank;
    const char* value;
  } cases[] = {{thisWeek, 12, 1, "+12K"},
               {thisWeek, 0, 0, "0"},
               {swiftest, 75, 1, "1m 15s"},
               {swiftest, 0, 0, "No win yet"},
               {ItemIDs::RANKING_MOONLIGHT, 7, 2, "Floor 7"},
               {ItemIDs::RANKING_MOONLIGHT, 7, 0, "-"}};
  for (auto& one : cases) {
    network::TRanking row;
    row.set_score(one.score);
    EXPECT_EQ(DescribeScore(Board(one.board), row, one.rank).value, one.value);
  }
  EXPECT_EQ(DateManager::GetDate(Utility::FromSeconds(GetCountdownTarget(Board(thisWeek)).Time())), 20260622);
  EXPECT_FALSE(Utility::GetRankingResetTargetTimeAt(Board(ItemIDs::COIN)));
  EXPECT_EQ(PlaceBand::Of(Board(thisWeek), 2).Text(), "Rank 3");
  EXPECT_EQ(PlaceBand::Of(Board(thisWeek), 3).Text(), "Rank 4\n~\nRank 10");
}

TEST(RankingBoards, AllShowTheirScoresAndPromiseOnlyWhatIsPaid) {
  Session game;
  network::TRanking row;
  row.set_score(75);
  for (ItemType type : {ItemType::RANKING, ItemType::CLAN_RANKING}) {
    for (const ResourceItem* board : ResourceManager::Get().GetItemsByType(type)) {
      SCOPED_TRACE(board->id);
      EXPECT_NE(DescribeScore(*board, row, 1).value, "");
      if (board->addItemGroups.empty() || board->rankingID == RankingIDs::RANK_HONOR) continue;
      EXPECT_FALSE(ListsClans(*board));
      EXPECT_TRUE(board->ContainsTag(Tag::DAILY) || board->ContainsTag(Tag::WEEKLY) ||
                  board->ContainsTag(Tag::BIWEEKLY));
    }
  }
}

TEST(RankingBoards, FollowPlayAndPayWhenTheWeekEnds) {
  Session game;
  Give(ItemIDs::EXP, 5'000'000);
  OpenLink("Popup_Ranking:2");
  Sees("MyInfo/Mark/1");
  Sees("MyInfo/~+5M");
  SkipTime(5 * oneDay);
  Pass(3);
  auto mails = Ask(network::GetMailbox()).mails();
  EXPECT_EQ(std::ranges::count(mails, "This week: your reward for rank 1.", &network::TMail::text), 2);
  EXPECT_FALSE(ScoreOf(MyAccount(), RankingIDs::PLAYER_EXP, Period::WEEK));
}

TEST(RankingBoards, RankWhoWasFirstInTheRealmAndShareThePodium) {
  Session game;
  GoTo(starMeadowStage1);
  WinRun();
  ArrivesIn(starMeadowStage2);
  GoTo(MapIDs::LOBBY);
  OpenLink("Popup_Ranking:13");
  Sees("MyInfo/~Star Meadow");
  Sees("MyInfo/~Stage 1");
  Sees("Rows/~Stage 3");
  CloseScreens();
  OpenLink("Popup_Ranking:10");
  Sees("MyInfo/~Out");
  Sees("Rows/Cell_Ranking");
}

TEST(RankingBoards, GiveWayAtOnceToTheNextOne) {
  Session game;
  OpenLink("Popup_Ranking");
  Sees("Rows/Cell_Ranking");
  LoseNextReply(network::GetRankings());
  GameManager::Get().GetPopup("Popup_Ranking")->node->Find<UITabBar_Old>("Boards")->SetSelected(1);
  Pass(0.5);
  EXPECT_EQ(CountShown("Rows/Cell_Ranking"), 0) << "these are of another board";
}

TEST(RankingBoards, AreAskedAgainAfterARefusal) {
  Session game;
  RefuseNext(network::GetRankings());
  OpenLink("Popup_Ranking");
  TapOn("Popup_Alert/~OK");
  EXPECT_EQ(CountShown("Rows/Cell_Ranking"), 0);
  TapOn("Boards/~Level");
  Sees("Rows/Cell_Ranking");
}

}  // namespace
