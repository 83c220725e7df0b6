// Points on the duel ladder, its board, and the end of a season.
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "data/GameData.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/records/Parameters.h"
#include "net/records/Rankings.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Scores.h"
#include "server/world/account/Residents.h"
#include "server/world/ranking/Ladder.h"
#include "server/world/ranking/Places.h"
#include "server/world/ranking/ranking.pb.h"

using network::TLadder;

const ItemRank& TierOf(int points) {
  auto& tiers = RowOf(ItemIDs::RANK_HONOR).ranks;
  // Both bounds are inclusive and the first match wins: with tiers 1 to 99 and 100 to 199, 99
  // points are still in the first. The result refers to the row in the tables, not to a copy.
  auto tier = std::ranges::find_if(tiers, [&](auto& one) { return points >= one.minScore && points <= one.maxScore; });
  if (tier == tiers.end()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  return *tier;
}

// Every change of points on the ladder should come through here, since it keeps three things in
// step: the points, their copy in rank_exp, and the time that decides between equals.
void SetRankPoint(Account& account, int points) {
  network::TPlayerPublic& known = *account.Player().mutable_public_();
  known.set_rank_point(std::max(points, 1));  // 0 would mean "not on the ladder"
  known.set_rank_exp(known.rank_point());     // by which players are listed elsewhere
  account.Kept<TLadder>().set_scored_at(Utility::ToOffsetSeconds(Utility::FromSeconds(ServerSeconds())));
}

// May be called again at no cost: whoever has points already is left alone, so a second call
// neither resets points nor renews the time of scoring.
void EnterLadder(Account& account) {
  const network::TPlayerPublic& known = account.Player().public_();
  constexpr int pointsOfLevel = 16;  // for residents, who get their teams when somebody meets them
  const LadderSeason season = LadderSeason::At(ServerDate());
  if (!season.isRunning || known.rank_point() > 0) return;
  const int levelsAbove =
      known.level() + known.world_level() - GameData::Get().GetInt("Popup_RankHonor_Requirement_MinLevel", 0);
  // Residents are measured by their levels alone, while players must pass CheckRequirements. For
  // residents this also keeps levelsAbove from being negative when the lead is computed.
  if (IsResident(account) ? levelsAbove < 0 : !CheckRequirements(account)) return;
  // A resident 5 levels above the minimum begins 5 * 16 = 80 points ahead of a player, who begins
  // with the first points only.
  const int lead = IsResident(account) ? levelsAbove * pointsOfLevel : 0;
  // TurnSeason compares this number with the running season to see whose season is over, so it has
  // to be set together with the first points.
  account.Kept<TLadder>().set_season(season.number);
  SetRankPoint(account, GameData::Get().GetInt("RankHonorFirstPoint", 1) + lead);
}

namespace {

// `day` names a season that has ended; only the last one is known.
RankingRows ByPoints(Account& asker, const network::GetRankings& request) {
  return RowsOfPlayers(asker.accounts, [&](Account& one, network::TRanking& row) {
    const TLadder& ladder = one.Kept<TLadder>();
    const int past = request.day() == ladder.last_season() ? ladder.last_points() : 0;
    // A day of 0 asks for the running season. For a past one, last_points counts only if the
    // account's last season is the one asked for; otherwise it has 0 points and is not listed.
    const int points = request.day() > 0 ? past : one.Player().public_().rank_point();
    // Points and time in one number: more points come first, and of equal points the earlier ones.
    // With 10 points each, a time of 500 gives 11 * scoreUnit - 500, which beats 11 * scoreUnit -
    // 900. As long as the time is from 1 to scoreUnit, dividing by scoreUnit gives the points
    // back.
    row.set_score((points + 1) * scoreUnit - ladder.scored_at());
    return points > 0;
  });
}

// A reward that waits comes now, so that its goal can be reached in the next season, too.
Gifts RestartSeasonGoals(Account& account) {
  Gifts untaken;
  const int eventID = RowOf(ItemIDs::RANK_HONOR).eventID;
  if (eventID < 1) return untaken;
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByEventID(eventID)) {
    // Has to come before the restart, after which the goal would no longer count as completed and
    // its reward would be lost.
    if (StateOfGoal(account, goal->id) == GoalState::COMPLETED) untaken.MergeFrom(Give(account, goal->addItems));
    RestartGoal(account, *goal);
  }
  return untaken;
}

// Puts the season's result aside, takes the account off the ladder and, for players, gives the
// rewards. The place must have been worked out beforehand, because the points it rests on are
// cleared here.
void CloseSeason(Account& account, int place) {
  TLadder& ladder = account.Kept<TLadder>();
  const int points = account.Player().public_().rank_point();
  ladder.set_last_season(ladder.season());
  ladder.set_last_points(points);
  ladder.clear_streak();
  // Without points the account counts as absent from the ladder, so a later TurnSeason does not
  // close the same season twice and EnterLadder lets it in again.
  account.Player().mutable_public_()->clear_rank_point();
  // Residents keep their last season for the board of the past, but get neither rewards nor news.
  if (IsResident(account)) return;

  // The rewards are given right here; this message only reports them and waits until TellOfEnd can
  // send it. News of an earlier season that still waits is overwritten, but its gifts were given
  // then.
  network::ShowRankHonorResult& news = *ladder.mutable_untold();
  news.set_season(ladder.season());
  news.set_rank_point(points);
  *news.mutable_items() = RestartSeasonGoals(account);
  // Uses the points read at the top, since the account's own are cleared by now.
  news.mutable_items()->MergeFrom(Give(account, TierOf(points).rankAddItems));
  for (const ResourceItem* board : ResourceManager::Get().GetItemsByType(ItemType::RANKING)) {
    // The board's rows are searched for the ladder's own; a place that earns nothing gives null
    // and adds nothing.
    const AddItemGroup* reward = board->rankingID == RankingIDs::RANK_HONOR ? RewardOfPlace(*board, place) : nullptr;
    if (reward) news.mutable_items()->MergeFrom(Give(account, reward->addItems));
  }
  // Goals, tier and place may each have added entries to the list, so this runs once all of them
  // are in.
  Gather(*news.mutable_items());
  LastSeasonPoints.Set(RecordOf(account, ItemIDs::RANK_HONOR), points);  // the lobby shows them until the next season
}

// When another season has ended without the account, what it had in an earlier one is no news.
void ForgetSeason(Account& account) {
  account.Kept<TLadder>().clear_last_season();
  account.Kept<TLadder>().clear_last_points();
  if (account.ItemRecord(ItemIDs::RANK_HONOR)) LastSeasonPoints.Set(RecordOf(account, ItemIDs::RANK_HONOR), 0);
}

// Runs at the start of the servers and on each new day, and does nothing to accounts whose season
// still runs. It first sorts all accounts into ended and absent, then ranks, then closes, and lets
// residents into the new season last, when their old points are gone.
void TurnSeason(LocalServers& servers) {
  const LadderSeason season = LadderSeason::At(ServerDate());
  auto standing = [](Account* one) {
    // The time is negated so that the greater pair is the better one: with 50 points each, -100 is
    // greater than -200, and the earlier scorer leads.
    return std::pair(one->Player().public_().rank_point(), -one->Kept<TLadder>().scored_at());
  };
  std::vector<Account*> ended, absent;
  for (Account& one : servers.accounts.All()) {
    // This comes before the season is looked at, so an account already closed lands among the
    // absent.
    if (one.Player().public_().rank_point() < 1)
      absent.push_back(&one);
    else if (season.row && (!season.isRunning || one.Kept<TLadder>().season() != season.number))
      ended.push_back(&one);
  }
  // Only when somebody's season has just ended. On other days the absent include those who were
  // closed with the last season, and their results must stay.
  if (!ended.empty()) std::ranges::for_each(absent, [](Account* one) { ForgetSeason(*one); });
  std::ranges::stable_sort(ended, std::greater(), standing);
  // All places are fixed before the first account is closed, because closing clears the points
  // that standing reads. Accounts equal in both points and time are passed as equals.
  const std::vector<int> places =
      PlacesOf(ended, [&](Account* one, Account* other) { return standing(one) == standing(other); });
  for (size_t i = 0; i < ended.size(); i++) CloseSeason(*ended[i], places[i]);
  for (Account* resident : Residents(servers)) EnterLadder(*resident);
}

// To who stands in a town, where nothing else is going on.
void TellOfEnd(LocalServers& servers) {
  for (Account& one : servers.accounts.All()) {
    // The message stays with the account while its player is offline, and the next second tries
    // again.
    if (!one.client || !one.Kept<TLadder>().has_untold()) continue;
    const EdgePlayer* player = servers.rooms.FindPlayer(one.Player().id());
    if (!player || !player->isWelcomed || player->room->run->map.type != MapType::LOBBY) continue;
    one.client->Send(one.Kept<TLadder>().untold());
    // Cleared right after sending, or the same news would go out every second.
    one.Kept<TLadder>().clear_untold();
  }
}

const BoardRules boards{{RankingIDs::RANK_HONOR, ByPoints}};
const OnServersStart onServersStart{TurnSeason};
const OnServersNewDay onServersNewDay{[](LocalServers& servers, const NewDay&) { TurnSeason(servers); }};
const OnServersSecond onServersSecond{TellOfEnd};

}  // namespace
