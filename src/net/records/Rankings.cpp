#include "net/records/Rankings.h"

#include "core/Constants.h"
#include "net/messages/rankings.pb.h"

std::vector<int> PlacesOf(const network::GetRankings_Result& result, bool byScoreFloat) {
  std::vector<int> places;
  for (int i = 0; i < result.rankings_size(); i++) {
    auto isEqual = [&](auto& a, auto& b) {
      return byScoreFloat ? a.score_float() == b.score_float() : a.score() == b.score();
    };
    places.push_back(i > 0 && isEqual(result.rankings(i - 1), result.rankings(i)) ? places.back() : i + 1);
  }
  return places;
}

bool HasWon(const network::TMatch& match, int64_t playerID) {
  using namespace Constants;
  return uint32_t(match.winner()) == (match.away_player_id() == playerID ? TeamTag::TEAM_AWAY : TeamTag::TEAM_HOME);
}
