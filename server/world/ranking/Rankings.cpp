/*
 * Builds the answers to ranking requests and the boards for power, experience, level and world
 * level. The handler takes rows from whichever rule serves the requested type, works out places
 * over the full list, and only then cuts down what is sent. Board rules fill one row per account,
 * and their return value says whether that account is listed at all. New residents also get realm
 * stage scores that fit their level, so that the stage board knows them from the start.
 */
#include "core/RankingIDs.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/Words.h"
#include "server/edge/Stats.h"
#include "server/model/Scores.h"
#include "server/world/account/Residents.h"

using network::GetRankings;
using network::TPlayerPublic;
using network::TRanking;

namespace {

// Limits only the rows that are sent. The sum, the places and the asker's own row still come from
// the whole list.
constexpr int mostRows = 100;

GetRankings::Result GetBoard(WorldPlayer& player, const GetRankings& request) {
  const network::TPlayer& me = player.Me().Player();
  const RankingRows rows = Standings(player.Me(), request);
  // Taken from the full list before any row is left out, so an asker at index 250 still learns the
  // right place although that row is not among the first hundred.
  const std::vector<int> places = PlacesOf(rows);
  GetRankings::Result result;
  // Unsigned, because adding up large scores may wrap around here without undefined behaviour,
  // which a signed sum would not allow.
  uint64_t sum = 0;
  for (int i = 0; i < std::ssize(rows); i++) {
    const TRanking& row = rows[i];
    sum += uint64_t(row.score());
    if (!request.only_my_ranking() && i < mostRows) *result.add_rankings() = row;
    // A board of clans is matched by the asker's clan, a board of players by the asker's own id.
    // Without a match, my_ranking and my_rank stay unset.
    if (row.has_clan() ? row.clan().id() != me.public_().clan_id() : row.player().id() != me.id()) continue;
    *result.mutable_my_ranking() = row;
    result.set_my_rank(places[i]);
  }
  // Only the rows that are sent get their introduction translated for the asker. The copy in
  // my_ranking was made earlier and keeps the text as it was.
  for (TRanking& row : *result.mutable_rankings()) {
    if (row.has_player()) Translate(player.Me(), *row.mutable_player()->mutable_details()->mutable_introduction());
  }
  result.set_score_sum(int64_t(sum));
  return result;
}

RankingRows ByPower(Account& asker, const GetRankings&) {
  return RowsOfPlayers(asker.accounts, [](Account& one, TRanking& row) {
    row.set_score_float(PowerOf(one));
    // The whole part goes into the integer score, so a power of 1234.9 is listed with 1234 there
    // and keeps its fraction in score_float.
    row.set_score(int64_t(row.score_float()));
    return true;
  });
}

template <auto Level>
RankingRows ByLevel(Account& asker, const GetRankings&) {
  return RowsOfPlayers(asker.accounts, [](Account& one, TRanking& row) {
    // The getter is a template argument, so one function serves both level boards. A level of 0
    // keeps the account off the board.
    row.set_score((one.Player().public_().*Level)());
    return row.score() > 0;
  });
}

RankingRows ByExperience(Account& asker, const GetRankings& request) {
  return RowsOfPlayers(asker.accounts, [&](Account& one, TRanking& row) {
    // No score counts as 0, and the check below then leaves the account out.
    const auto score = ScoreOf(one, request.type(), request.weekly() ? Period::WEEK : Period::EVER);
    row.set_score(ListedScore(request.type(), score.value_or(0)));
    return row.score() > 0;
  });
}

// Residents have been there, each as far as the level leads.
void TourRealm(Account& resident) {
  constexpr int levelsAbove = 8;  // for each stage
  const TPlayerPublic& known = resident.Player().public_();
  for (const ResourceMap* map : ResourceManager::Get().GetMapsByTag(Tag::REALM)) {
    // With a field level of 30, stage 2 asks for level 30 + 8 * 2 = 46. The account's creation
    // time serves as the time of the score.
    if (map->stage > 0 && known.level() >= map->fieldLevel + levelsAbove * map->stage)
      RaiseTimedScore(resident, RankingIDs::REALM_STAGE_WITH_TIMESTAMP, map->stage, known.created_at());
  }
}

const Handlers handlers{GetBoard};
const OnNewResident onNewResident{TourRealm};
const BoardRules boards{{RankingIDs::PLAYER_POWER, ByPower},
                        {RankingIDs::PLAYER_EXP, ByExperience},
                        {RankingIDs::PLAYER_LEVEL, ByLevel<&TPlayerPublic::level>},
                        {RankingIDs::PLAYER_WORLD_LEVEL, ByLevel<&TPlayerPublic::world_level>}};

}  // namespace
