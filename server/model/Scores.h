#pragma once
// Scores on the boards of RankingIDs. Each is kept for the day, the week, the two weeks and for ever, and GetRankings
// shows whichever is asked for.
#include <cstdint>
#include <functional>
#include <vector>

#include "net/messages/rankings.pb.h"
#include "server/model/Periods.h"

class Accounts;

void AddScore(Account& account, int board, int64_t more);
void RaiseScore(Account& account, int board, int64_t best);  // where it is less
void SetScore(Account& account, int board, int64_t score);
// For boards with the tag CLIENT_RANKING_SCORE_WITH_TIMESTAMP: of equals, who has reached it first stands above.
void RaiseTimedScore(Account& account, int board, int best, uint32_t reachedAt);

// Of the period that runs, or by its number of the one before, whose winners are still to be paid. Empty without one.
std::optional<int64_t> ScoreOf(Account& account, int board, Period period = Period::EVER, int number = 0);
// True once for each score: its place is paid, however often the servers' clock passes the end of that period.
bool TakePay(Account& account, int board, Period period, int number);
int64_t ListedScore(int board, int64_t score);  // by which players are ranked: that of experience counts thousands

// --- Boards

using RankingRows = std::vector<network::TRanking>;  // in any order

// A row for each player with a name for whom `fill` sets a score and says true.
RankingRows RowsOfPlayers(Accounts& accounts, const std::function<bool(Account&, network::TRanking&)>& fill);

// For boards that are not made of kept scores:  const BoardRules boards{{RankingIDs::CLAN_WISH, RowsOfClans}};
class BoardRules {
 public:
  struct Rule {
    int board;
    RankingRows (*rows)(Account& asker, const network::GetRankings& request);
  };
  BoardRules(std::initializer_list<Rule> rules);
};

RankingRows Standings(Account& asker, const network::GetRankings& request);  // the whole board, the best first
std::vector<int> PlacesOf(const RankingRows& rows);                          // of standings: equals share one
int PlaceOf(Account& account, int board);                                    // its own, or its clan's; 0 for none
