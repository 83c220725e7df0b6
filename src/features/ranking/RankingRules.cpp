/*
 * Turns the item row of a board into what the screens show of it: which boards get a tab, what is
 * asked of the server, how a score reads, when the countdown ends and which places a reward group
 * covers. PageOf sorts a board by its type, tags and rankingID, and the request, the comparison,
 * the score texts and the countdown all branch on its answer, so a change there shifts them
 * together. Nothing is stored here. Results follow the server's clock, the selected chain and the
 * state of the duel ladder, and may differ from one call to the next.
 */
#include "features/ranking/RankingRules.h"

#include <fmt/format.h>

#include "core/DateManager.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "core/RankingIDs.h"
#include "core/TimeTexts.h"
#include "core/YearlyDates.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "lobby/DuelLadder.h"
#include "net/messages/rankings.pb.h"
#include "net/records/Rankings.h"
#include "prefs/GameSettings.h"

using namespace RankingIDs;
using std::chrono::days;

// The sort is stable, so boards of the same order stay as the item list has them and tabs do not
// swap places between calls.
static std::vector<const ResourceItem*> BoardsWhere(ItemType type, auto fits) {
  std::vector<const ResourceItem*> boards;
  std::ranges::copy_if(ResourceManager::Get().GetItemsByType(type), std::back_inserter(boards), fits);
  std::ranges::stable_sort(boards, {}, &ResourceItem::order);
  return boards;
}

// Asked only when boards are gathered without a choice. One picked by ranking, group or tag is
// taken even if it is invisible or out of its time.
static bool IsListed(const ResourceItem* board) { return board->visible && Utility::CheckStartUntilAt(*board); }

// A chainID of 0 or less puts the board on every chain.
static bool IsHere(const ResourceItem* board) { return board->chainID <= 0 || board->chainID == selectedChainID.Get(); }

// The checks run from the narrowest choice to the widest and the first that is set returns, so
// with both a rankingID and a group the group is ignored. The result may be empty, which callers
// must expect.
std::vector<const ResourceItem*> ChooseBoards(const BoardChoice& choice, const std::vector<int>& withPages) {
  constexpr ItemType players = ItemType::RANKING;
  if (choice.rankingID > 0) return BoardsWhere(players, [&](auto* one) { return one->rankingID == choice.rankingID; });
  if (choice.group > 0) return BoardsWhere(players, [&](auto* one) { return one->group == choice.group; });
  if (choice.tag != Tag::UNKNOWN) return BoardsWhere(players, [&](auto* one) { return one->ContainsTag(choice.tag); });
  std::vector<const ResourceItem*> boards = BoardsWhere(players, [&](auto* one) {
    // Being in `withPages` only replaces the tag. Such a board must still be visible, within its
    // time and on this chain.
    const bool isGeneral =
        one->ContainsTag(Tag::CLIENT_RANKING_GENERAL) || std::ranges::find(withPages, one->id) != withPages.end();
    return isGeneral && IsListed(one) && IsHere(one);
  });
  // Only the first clan board by order gets a tab. It has to go in last, after the sorted ones,
  // because Popup_Ranking looks for it at the back of the list.
  if (auto ofClans = BoardsWhere(ItemType::CLAN_RANKING, IsListed); !ofClans.empty()) boards.push_back(ofClans[0]);
  return boards;
}

// The order of the checks decides. The type comes first, then the weekly and biweekly tags, then
// the rankingID: a board of PLAYER_POWER that is tagged WEEKLY gets the page WEEKLY, not POWER.
// The display tag counts only where no special page has claimed the board.
BoardPage PageOf(const ResourceItem& board) {
  if (board.type == ItemType::CLAN_RANKING) return BoardPage::CLAN;
  const bool isGeneric = board.ContainsTag(Tag::CLIENT_RANKING_DISPLAY);
  if (board.ContainsTag(Tag::WEEKLY) || board.ContainsTag(Tag::BIWEEKLY)) {
    if (board.rankingID == MODE_RAID_GLOBAL) return BoardPage::RAID_GLOBAL;
    return isGeneric ? BoardPage::GENERIC : BoardPage::WEEKLY;
  }
  switch (board.rankingID) {
    case PLAYER_POWER:
    case PLAYER_LEVEL:
    case PLAYER_LEVEL_WITH_TIMESTAMP:
    case PLAYER_WORLD_LEVEL:
    case PLAYER_WORLD_LEVEL_WITH_TIMESTAMP:
      return BoardPage::POWER;
    case MODE_MOONLIGHT_HIGHEST:
    case MODE_MOONLIGHT_HIGHEST_WITH_TIMESTAMP:
      return BoardPage::MOONLIGHT;
    case RANK_HONOR:
      return BoardPage::RANK_HONOR;
    default:
      // NONE is a valid answer: Popup_Ranking then closes and sends no request.
      return isGeneric ? BoardPage::GENERIC : BoardPage::NONE;
  }
}

// Type and weekly go with every request. The other fields are set only for the pages named beside
// them and otherwise stay unset.
network::GetRankings RequestFor(const ResourceItem& board) {
  const BoardPage page = PageOf(board);
  network::GetRankings request;
  request.set_type(board.rankingID);
  request.set_weekly(board.ContainsTag(Tag::WEEKLY));
  if (page == BoardPage::GENERIC) request.set_daily(board.ContainsTag(Tag::DAILY));
  if (page == BoardPage::GENERIC || page == BoardPage::WEEKLY) request.set_biweekly(board.ContainsTag(Tag::BIWEEKLY));
  if (page == BoardPage::GENERIC || page == BoardPage::CLAN) request.set_is_clan_rankings(false);
  // While the ladder is closed the season is named by its number; while it can be played the day
  // stays unset.
  if (page == BoardPage::RANK_HONOR && !DuelLadder::Playable()) request.set_day(DuelLadder::Season().number);
  return request;
}

// Tells whether places are worked out from score_float instead of score. It has to agree with the
// field that the answer fills: GenericTexts and WeeklyValue read score_float under the same
// conditions.
bool ComparesFloats(const ResourceItem& board) {
  const BoardPage page = PageOf(board);
  return (page == BoardPage::GENERIC && board.ContainsTag(Tag::CLIENT_RANKING_SCORE_TO_FLOAT)) ||
         (page == BoardPage::WEEKLY && board.rankingID == ETH_TOKEN_LIQUIDITY_VOLUME) ||
         (page == BoardPage::POWER && board.rankingID == PLAYER_POWER);
}

// A board of the type RANKING can list clans too, but only on the generic page.
bool ListsClans(const ResourceItem& board) {
  return PageOf(board) == BoardPage::CLAN || (PageOf(board) == BoardPage::GENERIC && IsClanRanking(board.rankingID));
}

// --- Scores

// What one point of a score stands for
static unsigned WeeklyUnit(const ResourceItem& board) {
  constexpr int firstWeekInThousands = 202217;
  // Compares the current week, not that of the row. With PLAYER_EXP a score of 12 reads as 1200
  // before the named week and as 12000 from it on; other boards keep their score as it is.
  return board.rankingID != PLAYER_EXP ? 1 : DateManager::GetYearWeekInteger() < firstWeekInThousands ? 100 : 1000;
}

static std::string WeeklyValue(const ResourceItem& board, const network::TRanking& row) {
  if (board.rankingID == ETH_TOKEN_LIQUIDITY_VOLUME) {
    const float volume = row.score_float();
    if (volume <= 0) return "0";
    // Small volumes keep two significant digits, since two decimals would turn 0.0012 into 0.00.
    // From 10 on two decimals are enough: 12.5 reads "+12.50".
    return volume < 10 ? "+" + Utility::ToSignificantDigits(volume, 2) : Utility::SFormat("+{0:F2}", volume);
  }
  // Widened before it is multiplied, as a large score times 1000 could overflow a 64-bit integer.
  return row.score() > 0 ? "+" + Utility::ToUnitString(Utility::BigInteger(row.score()) * WeeklyUnit(board)) : "0";
}

// The wording comes from the board's own groups "Ranking" and "RankingEmpty"; the code only offers
// numbered arguments: 0 is the score with units, 1 the score as a time, 10 and 11 the names of a
// realm map.
static ScoreTexts GenericTexts(const ResourceItem& board, const network::TRanking& row) {
  double score =
      board.ContainsTag(Tag::CLIENT_RANKING_SCORE_TO_FLOAT) ? double(row.score_float()) : double(row.score());
  // Divides by 2^31, which moves the low 31 bits behind the point. A score of 15032385536 becomes
  // 7, and whatever the low bits held is cut off in `whole`.
  if (board.ContainsTag(Tag::CLIENT_RANKING_SCORE_WITH_TIMESTAMP)) score = std::ldexp(score, -31);
  // Clamped before the cast, because casting a double that does not fit an int is undefined.
  const int whole = int(std::clamp<double>(score, 0, INT_MAX));

  // The positions are fixed, since the texts refer to them by number. Those without a value stay
  // empty strings, also 10 and 11 when no map has this stage.
  std::array<std::string, 20> words{Utility::ToUnitString(score), Utility::BeautyTimeHHMMSS(whole)};
  if (board.rankingID == REALM_STAGE || board.rankingID == REALM_STAGE_WITH_TIMESTAMP) {
    auto& maps = ResourceManager::Get().GetMapsByTag(Tag::REALM);
    if (auto map = std::ranges::find(maps, whole, &ResourceMap::stage); map != maps.end()) {
      words[10] = (*map)->GetMainMap().name;
      words[11] = (*map)->name;
    }
  }
  const std::vector<FormatArgument> arguments(words.begin(), words.end());
  auto text = [&](const char* key, auto part) {
    const DescGroup* group = board.DescGroupByKey(key);
    return group ? L(group->*part, FormatArguments(arguments)) : "";
  };
  const char* key = score > 0 ? "Ranking" : "RankingEmpty";
  const std::string type = text(key, &DescGroup::name);
  // An empty type falls back on the name in "Ranking". The value does not, so it stays empty if
  // the chosen group has no text for it.
  return {type.empty() ? text("Ranking", &DescGroup::name) : type, text(key, &DescGroup::desc)};
}

// The result is never negative and always fits an int, whatever the score decodes to.
int RankPointOf(const network::TRanking& row) {
  return int(std::clamp<int64_t>(RankPointOfScore(row.score(), worldClock.ServerOffsetTime()), 0, INT_MAX));
}

// A rank below 1 means no place, and `ranked` then shows "-" for the value. Clan boards go by the
// score instead, and the power, weekly and generic pages do not look at the rank.
ScoreTexts DescribeScore(const ResourceItem& board, const network::TRanking& row, int rank) {
  auto ranked = [&](std::string value) { return rank < 1 ? "-" : value; };
  const std::string power = Utility::ToUnitString(row.player().details().power());
  switch (PageOf(board)) {
    case BoardPage::POWER:
      return {"", power};
    case BoardPage::MOONLIGHT: {
      // Only the plain board has the floor itself as its score; the other one must be decoded
      // first.
      int64_t floor = board.rankingID == MODE_MOONLIGHT_HIGHEST ? row.score() : FloorOfScore(row.score());
      return {power, ranked(L("Popup_Ranking_Floor", floor))};
    }
    case BoardPage::RAID_GLOBAL:
      return {power, ranked(Utility::ToUnitString(row.score()))};
    case BoardPage::RANK_HONOR:
      return {board.shortDesc, ranked(Utility::ToUnitString(RankPointOf(row)))};
    case BoardPage::WEEKLY:
      return {board.shortDesc, WeeklyValue(board, row)};
    case BoardPage::CLAN:
      return {board.shortDesc, row.score() < 1 ? "-" : Utility::ToUnitString(row.score())};
    default:
      return GenericTexts(board, row);
  }
}

// --- Periods

static std::chrono::weekday FirstDayOf(const ResourceItem& board) {
  // The week turns on the weekday of the board's start: one that began on a Thursday afternoon
  // runs from Thursday to Thursday. The time of day is floored away because a weekday is made from
  // whole days.
  return board.startAt ? std::chrono::weekday(std::chrono::floor<days>(*board.startAt)) : std::chrono::Monday;
}

static ServerMoment EndOfWeek(const ResourceItem& board) {
  return {worldClock, DateManager::StartOfWeek(worldClock.ServerDateTime(), FirstDayOf(board)) + days(7)};
}

static ServerMoment EndOfTwoWeeks(const ResourceItem& board) {
  return {worldClock, DateManager::EndOfBiweekly(worldClock.ServerDateTime(), FirstDayOf(board))};
}

// The first matching tag wins, from the shortest period to the longest. Types other than RANKING
// get an empty moment, which is why clan boards take EndOfWeek directly in GetCountdownTarget.
ServerMoment Utility::GetRankingResetTargetTimeAt(const ResourceItem& board) {
  const DateTime now = worldClock.ServerDateTime();
  if (board.type != ItemType::RANKING) return {};
  // Even at midnight sharp this gives the next midnight, never the present one.
  if (board.ContainsTag(Tag::DAILY)) return {worldClock, std::chrono::floor<days>(now) + days(1)};
  if (board.ContainsTag(Tag::WEEKLY)) return EndOfWeek(board);
  if (board.ContainsTag(Tag::BIWEEKLY)) return EndOfTwoWeeks(board);
  if (board.ContainsTag(Tag::MONTHLY)) return {worldClock, DateManager::StartOfNextMonth(now)};
  return {worldClock, worldClock.ServerTime()};  // not `now`, which is rounded and may lie ahead
}

ServerMoment GetCountdownTarget(const ResourceItem& board) {
  switch (PageOf(board)) {
    case BoardPage::GENERIC:
      return board.addItemGroups.empty() ? ServerMoment() : Utility::GetRankingResetTargetTimeAt(board);
    case BoardPage::WEEKLY:
      // Two cases are enough, as PageOf gives WEEKLY only to boards with one of these two tags.
      return board.ContainsTag(Tag::WEEKLY) ? EndOfWeek(board) : EndOfTwoWeeks(board);
    case BoardPage::RAID_GLOBAL:
    case BoardPage::CLAN:
      return EndOfWeek(board);
    case BoardPage::RANK_HONOR:  // between two seasons the last end counts
      if (!board.untilAt || (Utility::IsYearly(*board.untilAt) && !DuelLadder::Playable())) return {};
      return {worldClock, Utility::NextOf(*board.untilAt, worldClock.ServerDateTime())};
    default:
      return {};
  }
}

// --- Rewards

PlaceBand PlaceBand::Of(const ResourceItem& board, int group) {
  // A group's id is the last place it pays, and its first place follows the group before. Ids 1,
  // 2, 3, 10 give the bands 1, 2, 3 and 4 to 10. The ids must therefore ascend. The first group
  // covers only the place of its id.
  const int last = At(board.addItemGroups, group).id;
  return {group == 0 ? last : At(board.addItemGroups, group - 1).id + 1, last};
}

std::string PlaceBand::Text() const {
  return first == last ? L("Rank_F", last) : L("Rank_F", first) + "\n~\n" + L("Rank_F", last);
}
