/*
 * Keeps players' scores per board and period and builds ranking boards from them. The writing
 * functions go through Change, which updates four periods at once and lets Running find or begin
 * the score of each. For reading, Standings asks the board's own rule or else RowsOfScores,
 * filters by clan and sorts; places are then counted on the sorted rows. TakePay marks a kept
 * score as paid.
 */
#include "server/model/Scores.h"

#include <algorithm>

#include "core/RankingIDs.h"
#include "net/records/Rankings.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/model/model.pb.h"

using network::TRanking;
using Score = network::TScores::Score;

namespace {

// A local static exists from its first use, so BoardRules objects in other source files can
// register during start-up, whatever their order.
auto& AllRules() {
  static std::map<int, decltype(BoardRules::Rule::rows)> all;
  return all;
}

// The one that begins takes the place of the one before the last.
Score& Running(Account& account, int board, Period period) {
  auto& scores = *account.Kept<network::TScores>().mutable_scores();
  std::vector<Score*> past;
  for (Score& one : scores) {
    if (one.board() != board || one.period() != int(period)) continue;
    if (one.number() == NumberOf(period)) return one;
    past.push_back(&one);
  }
  // At most two scores stay per board and period: with weeks 10 and 11 kept, week 12 overwrites
  // 10, and 11 can still be paid.
  Score& score = past.size() < 2 ? *scores.Add() : *std::ranges::min(past, {}, &Score::number);
  // Also drops the paid mark of the old period, which would otherwise block the new one's pay.
  score.Clear();
  score.set_board(board);
  score.set_period(int(period));
  score.set_number(NumberOf(period));
  return score;
}

// A score that has just begun enters `change` as 0, so RaiseScore never leaves a new one below 0.
void Change(Account& account, int board, auto change) {
  for (Period period : {Period::EVER, Period::DAY, Period::WEEK, Period::TWO_WEEKS}) {
    Score& score = Running(account, board, period);
    score.set_value(change(score.value()));
  }
}

RankingRows RowsOfScores(Account& asker, const network::GetRankings& request) {
  Period period = request.daily()      ? Period::DAY
                  : request.weekly()   ? Period::WEEK
                  : request.biweekly() ? Period::TWO_WEEKS
                                       : Period::EVER;
  return RowsOfPlayers(asker.accounts, [&](Account& one, TRanking& row) {
    std::optional<int64_t> score = ScoreOf(one, request.type(), period);
    row.set_score(score.value_or(0));
    row.set_score_float(float(row.score()));
    // Players without a score in this period get no row, whereas a kept score of 0 does.
    return score.has_value();
  });
}

}  // namespace

void AddScore(Account& account, int board, int64_t more) {
  Change(account, board, [=](int64_t before) { return before + more; });
}
void RaiseScore(Account& account, int board, int64_t best) {
  Change(account, board, [=](int64_t before) { return std::max(before, best); });
}
void RaiseTimedScore(Account& account, int board, int best, uint32_t reachedAt) {
  constexpr int64_t unit = int64_t(1) << 31;
  // The result fills the upper part and the time counts down in the lower 31 bits. For a best of
  // 5, second 10 ends in unit - 11 and second 20 in unit - 21, so the earlier stands higher, yet a
  // 6 beats both.
  RaiseScore(account, board, best * unit + unit - 1 - Utility::ToOffsetSeconds(Utility::FromSeconds(reachedAt)));
}
void SetScore(Account& account, int board, int64_t score) {
  Change(account, board, [=](int64_t) { return score; });
}

static Score* Find(Account& account, int board, Period period, int number) {
  auto& scores = *account.Kept<network::TScores>().mutable_scores();
  auto found = std::ranges::find_if(scores, [&](const Score& one) {
    return one.board() == board && one.period() == int(period) && one.number() == number;
  });
  return found == scores.end() ? nullptr : &*found;
}

std::optional<int64_t> ScoreOf(Account& account, int board, Period period, int number) {
  // Number 0 stands for the running period. Looking up begins no score, unlike Running.
  const Score* score = Find(account, board, period, number == 0 ? NumberOf(period) : number);
  return score ? std::optional(score->value()) : std::nullopt;
}

bool TakePay(Account& account, int board, Period period, int number) {
  // The number is taken as it is, so here 0 does not mean the running period.
  Score* score = Find(account, board, period, number);
  if (!score || score->is_paid()) return false;
  score->set_is_paid(true);
  return true;
}

// Whole thousands only: 12,999 is listed as 12.
int64_t ListedScore(int board, int64_t score) { return board == RankingIDs::PLAYER_EXP ? score / 1000 : score; }

// --- Boards

RankingRows RowsOfPlayers(Accounts& accounts, const std::function<bool(Account&, TRanking&)>& fill) {
  RankingRows rows;
  for (Account& one : accounts.All()) {
    TRanking row;
    // The name is checked first, so `fill` is not called for players without one.
    if (one.Player().public_().name().empty() || !fill(one, row)) continue;
    *row.mutable_player() = one.AsSeenByOthers();
    rows.push_back(std::move(row));
  }
  return rows;
}

BoardRules::BoardRules(std::initializer_list<Rule> rules) {
  for (auto [board, rows] : rules) {
    if (!AllRules().emplace(board, rows).second) StopForTwo("rules for the board", board);
  }
}

RankingRows Standings(Account& asker, const network::GetRankings& request) {
  auto rule = AllRules().find(request.type());
  RankingRows rows = (rule == AllRules().end() ? RowsOfScores : rule->second)(asker, request);
  if (const int64_t clanID = asker.Player().public_().clan_id(); request.is_clan_rankings()) {
    // An asker without a clan gets an empty board, not the rows of others without one.
    std::erase_if(rows, [&](const TRanking& row) { return clanID == 0 || row.player().public_().clan_id() != clanID; });
  }
  // Ties in both scores keep the order in which the rows were made.
  std::ranges::stable_sort(rows, std::greater(),
                           [](const TRanking& row) { return std::pair(row.score(), row.score_float()); });
  return rows;
}

std::vector<int> PlacesOf(const RankingRows& rows) {
  return PlacesOf(rows, [](const TRanking& a, const TRanking& b) {
    // Equality has to use the same two scores as the sorting in Standings, so that equals stand
    // next to each other.
    return a.score() == b.score() && a.score_float() == b.score_float();
  });
}

int PlaceOf(Account& account, int board) {
  network::GetRankings request;
  request.set_type(board);
  const RankingRows rows = Standings(account, request);
  const network::TPlayer& player = account.Player();
  auto own = std::ranges::find_if(rows, [&](const TRanking& row) {
    // A clan's row is matched by the player's clan, any other by the player.
    return row.has_clan() ? row.clan().id() == player.public_().clan_id() : row.player().id() == player.id();
  });
  return own == rows.end() ? 0 : PlacesOf(rows)[size_t(own - rows.begin())];
}
