/*
 * Answers questions about ranking rows and finished duels from their records.
 */
#include "net/records/Rankings.h"

#include "core/Constants.h"
#include "net/messages/rankings.pb.h"

std::vector<int> PlacesOf(const network::GetRankings_Result& result, bool byScoreFloat) {
  return PlacesOf(result.rankings(), [&](const network::TRanking& a, const network::TRanking& b) {
    // Compares neighbours exactly, so the rows must come already sorted by the same score.
    return byScoreFloat ? a.score_float() == b.score_float() : a.score() == b.score();
  });
}

bool HasWon(const network::TMatch& match, int64_t playerID) {
  using namespace Constants;
  // Any player who isn't the away one is taken for the home side.
  return uint32_t(match.winner()) == (match.away_player_id() == playerID ? TeamTag::TEAM_AWAY : TeamTag::TEAM_HOME);
}
