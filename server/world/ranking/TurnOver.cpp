// When the period of a board has ended, its places get their rewards by mail.
#include <fmt/format.h>

#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/records/Rankings.h"
#include "server/LocalServers.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/accounts.pb.h"
#include "server/model/Items.h"
#include "server/model/Mail.h"
#include "server/model/Scores.h"
#include "server/world/account/Residents.h"
#include "server/world/ranking/Places.h"
#include "server/world/ranking/ranking.pb.h"

// Each group's id is the last place it covers, so the groups must be in ascending order. With ids
// 1, 3 and 10, place 2 finds group 3, place 4 finds group 10, and place 11 gets null.
const AddItemGroup* RewardOfPlace(const ResourceItem& board, int place) {
  auto group = std::ranges::find_if(board.addItemGroups, [&](const AddItemGroup& one) { return place <= one.id; });
  // A place below 1 would match the first group, so it is ruled out here. The pointer leads into
  // the board's row and is not the caller's to free.
  return place < 1 || group == board.addItemGroups.end() ? nullptr : &*group;
}

// The first tag that matches decides. A board with none of them never ends, and TurnOver passes
// over it.
static Period PeriodOf(const ResourceItem& board) {
  if (board.ContainsTag(Tag::DAILY)) return Period::DAY;
  if (board.ContainsTag(Tag::WEEKLY)) return Period::WEEK;
  return board.ContainsTag(Tag::BIWEEKLY) ? Period::TWO_WEEKS : Period::EVER;
}

static void PayOut(Accounts& accounts, const ResourceItem& board, int number) {
  using Scored = std::pair<Account*, int64_t>;
  std::vector<Scored> scores;
  for (Account& one : accounts.All()) {
    if (!one.Record().has_login()) continue;  // just deleted
    // Asks for the period that has ended, by its number; the running one already has another.
    const auto score = ScoreOf(one, board.rankingID, PeriodOf(board), number);
    if (const int64_t listed = ListedScore(board.rankingID, score.value_or(0)); listed > 0)
      scores.emplace_back(&one, listed);
  }
  std::ranges::stable_sort(scores, std::greater(), &Scored::second);
  // Residents are still in the list here, so they take up places, though they are paid nothing
  // further down.
  const std::vector<int> places = PlacesOf(scores, [](auto& a, auto& b) { return a.second == b.second; });
  for (size_t i = 0; i < scores.size(); i++) {
    Account* account = scores[i].first;
    const int place = places[i];
    const AddItemGroup* reward = RewardOfPlace(board, place);
    // TakePay stands last, so it is reached only by a player who has a reward coming. When it
    // returns false, no mail is sent for this board and period.
    if (!reward || IsResident(*account) || !TakePay(*account, board.rankingID, PeriodOf(board), number)) continue;
    // Drawn once per account, so a reward that depends on chance may differ between two players of
    // the same place.
    const Gifts gifts = Draw(*account, reward->addItems.Values());
    // The text is a key with its arguments behind tabs, here the board's name and the place.
    SendMail(*account, {.text = fmt::format("Ranking_Mail\t{}\t{}", NameForLater(board), place),
                        .gifts = {gifts.begin(), gifts.end()}});
  }
}

static void TurnOver(LocalServers& servers) {
  auto& periods = *servers.accounts.Shared<network::TBoardPeriods>().mutable_periods();
  for (const ResourceItem* board : ResourceManager::Get().GetItemsByType(ItemType::RANKING)) {
    if (PeriodOf(*board) == Period::EVER) continue;
    // The new number is stored before anybody is paid. If the servers were down for several
    // periods, say from number 7 to 10, only 7 is paid out.
    const int running = NumberOf(PeriodOf(*board)), before = std::exchange(periods[board->id], running);
    // A 0 means the board has not been seen before, so there is no ended period to pay for.
    if (before != 0 && before != running) PayOut(servers.accounts, *board, before);
  }
}

const OnServersStart onServersStart{TurnOver};
const OnServersNewDay onServersNewDay{[](LocalServers& servers, const NewDay&) { TurnOver(servers); }};
