/*
 * Draws one board: its description, the countdown, a podium for the first three, the table of rows
 * and the player's own row. Show stores the board and hands the standings to the parts; without
 * standings it draws an empty result and hides the table and the own row. Cell_Ranking serves both
 * the table and the own row, for players as well as clans, and takes its texts from DescribeScore.
 * When a period ends in sight, onPeriodEnded lets the owner ask again.
 */
#include "features/ranking/boards/RankingSheet.h"

#include "core/RankingIDs.h"
#include "core/ServerMoment.h"
#include "features/social/players/Players.h"
#include "items/cells/Cell_Player.h"
#include "net/messages/rankings.pb.h"
#include "net/records/Rankings.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/Stats.h"
#include "ui/OpenScreen.h"
#include "units/body/UnitFigure.h"

using network::TRanking;

static const Picture* EmblemOf(const network::TClanStub& clan) {
  const ResourceItem* emblem = ResourceItem::Get(clan.emblem_id());
  return emblem ? emblem->sprite.Get() : nullptr;
}

static void ShowDetails(const ResourceItem& board, const TRanking& row) {
  if (!ListsClans(board)) return ShowPlayerInfo(row.player().id());
  // A row without a clan, such as that of a player who is in none, opens nothing.
  if (row.clan().id() > 0) OpenScreen("Popup_ClanInfo:" + std::to_string(row.clan().id()));
}

// What the server leaves out of it, the player knows.
static TRanking OwnRow(const network::GetRankings::Result& result) {
  const MyPlayer& me = *MyPlayer::Get();
  TRanking row = result.my_ranking();
  if (!row.has_player()) *row.mutable_player() = *me.TPlayer();
  if (!row.player().has_details()) row.mutable_player()->mutable_details()->set_power(Stats::Power());
  // The clan is always taken from the player's own data, not from the answer. Without one the
  // field stays unset, and Cell_Ranking shows the row as nobody's.
  row.clear_clan();
  if (const RecordPtr<network::TClan>& clan = me.TClan()) {
    row.mutable_clan()->set_id(clan->id());
    row.mutable_clan()->set_name(clan->name());
    row.mutable_clan()->set_emblem_id(clan->emblem_id());
    row.mutable_clan()->set_level(clan->level());
  }
  return row;
}

class Cell_Ranking : public Component {
  FIELDS(Component, mark, cellPlayer, txtDesc, goClan, imgClanIcon, txtClanName, txtClanLevel, goNone, goScore, imgTier,
         txtType, txtValue)
 public:
  void Show(const ResourceItem& board, const TRanking& row, int rank) {
    // Nobody is possible only on clan boards; then just `goNone` is left of the cell's main parts.
    const bool isClan = ListsClans(board), isNobody = isClan && !row.has_clan();
    goNone->SetActive(isNobody);
    mark->node->SetActive(!isNobody);
    goScore->SetActive(!isNobody);
    goClan->SetActive(isClan && !isNobody);
    cellPlayer->node->SetActive(!isClan);
    mark->Show(rank);
    // Must follow mark->Show, since ShowPlayer may replace the rank's text.
    isClan ? ShowClan(row.clan()) : ShowPlayer(board, row.player());

    const ScoreTexts score = DescribeScore(board, row, rank);
    txtType->SetText(score.type);
    txtValue->SetText(score.value);
    // Without a place there is no tier either, and the picture is cleared.
    const ItemRank* tier = PageOf(board) == BoardPage::RANK_HONOR && rank > 0 ? GetRank(RankPointOf(row)) : nullptr;
    imgTier->SetPicture(tier ? tier->sprite.Get() : nullptr);
    // The row is copied into the action, because the one from OwnRow is a temporary that is gone
    // once Show returns.
    node->Get<Button>()->SetOnClick(this, [board = &board, row] { ShowDetails(*board, row); });
  }

 private:
  void ShowPlayer(const ResourceItem& board, const network::TPlayer& player) {
    using namespace RankingIDs;
    cellPlayer->Refresh(player.public_());
    txtDesc->SetLiteralText(PageOf(board) == BoardPage::POWER ? player.details().introduction() : "");
    const bool isOfWorlds =
        board.rankingID == PLAYER_WORLD_LEVEL || board.rankingID == PLAYER_WORLD_LEVEL_WITH_TIMESTAMP;
    // On the world level boards a player below world 1 counts as out of rank, whatever place the
    // row was given.
    if (isOfWorlds && player.public_().world_level() < 1) mark->txtRank->SetText(L("Popup_Ranking_OutOfRank"));
  }

  void ShowClan(const network::TClanStub& clan) {
    imgClanIcon->SetPicture(EmblemOf(clan));
    txtClanName->SetLiteralText(clan.name());
    txtClanLevel->SetText(Utility::SFormat("Lv.{0}", clan.level()));
  }

  Ref<RankMark> mark;
  Ref<Cell_Player> cellPlayer;
  Ref<Node> goClan, goNone, goScore;
  Ref<Image> imgClanIcon, imgTier;
  Ref<Label> txtDesc, txtClanName, txtClanLevel, txtType, txtValue;
};
REGISTER(Cell_Ranking)

REGISTER(RankingSheet)

void RankingSheet::Show(const ResourceItem& shown, const std::shared_ptr<const Standings>& standings) {
  // Comes first, as the methods called below read the board from here, and so does the reward
  // button later.
  board = &shown;
  const network::GetRankings::Result& result =
      standings ? *standings->result : network::GetRankings::Result::default_instance();
  ShowAbout(std::max<int64_t>(result.score_sum(), 0));
  ShowCountdown();
  ShowPodium(result, standings ? standings->ranks : std::vector<int>());
  // Only transparent while loading, so the layout keeps its room. The own row must then refuse
  // touches as well, or a tap could open details from a row that nobody sees.
  table->node->opacity = goMyInfo->opacity = standings ? 1 : 0;
  goMyInfo->touchable = bool(standings);
  std::vector<int64_t> ranked;
  for (const TRanking& row : result.rankings())
    ranked.push_back(ListsClans(shown) ? row.clan().id() : row.player().id());
  // Holding `standings` keeps the answer alive for cells drawn later, even after a newer one has
  // replaced it in the popup. While it is null there are no rows, so the function is not called.
  table->Initialize(this, ranked, [board = board, standings](int row, Cell_Ranking& cell) {
    cell.Show(*board, standings->result->rankings(row), At(standings->ranks, row));
  });
  goMyInfo->Get<Cell_Ranking>()->Show(*board, OwnRow(result), result.my_rank());
}

void RankingSheet::ShowAbout(int64_t scoreSum) {
  const BoardPage page = PageOf(*board);
  const bool pays = !board->addItemGroups.empty();
  // The generic page has this part only if the board pays rewards; the power and floor pages never
  // have it.
  goAbout->SetActive(page != BoardPage::POWER && page != BoardPage::MOONLIGHT && (page != BoardPage::GENERIC || pays));
  btRewardInfo->node->SetActive(pays || page == BoardPage::RAID_GLOBAL || page == BoardPage::CLAN);
  // Only weekly descriptions are given the sum of all scores as an argument.
  txtAbout->SetText(page == BoardPage::WEEKLY ? L(board->desc, scoreSum) : std::string(board->desc));
}

void RankingSheet::ShowCountdown() {
  const ServerMoment target = GetCountdownTarget(*board);
  // Remembered for the end action below. If the target has already passed when the sheet is drawn,
  // asking again could go round in circles: answer, redraw, end, next request.
  const bool isAhead = target.IsAhead();
  txtUntilAt->isEndText = PageOf(*board) == BoardPage::RANK_HONOR;
  // The duel ladder's board keeps the line after the end, to show the end text; the others hide
  // it.
  txtUntilAt->node->Parent()->SetActive(isAhead || txtUntilAt->isEndText);
  txtUntilAt->SetEndAction(this, [this, isAhead] {
    if (isAhead) onPeriodEnded();
  });
  txtUntilAt->SetTargetTimeAt(target);
}

void RankingSheet::ShowPodium(const network::GetRankings_Result& result, const std::vector<int>& ranks) {
  const bool isClan = ListsClans(*board);
  for (int i = 0; i < 3; i++) {
    Node& step = *goPodium->Find("Step" + std::to_string(i + 1));
    const bool isTaken = i < result.rankings_size();
    // Goes by place, not by step: with the ranks 1, 1, 3 the second step also gets the mark of
    // place 1. A free step shows its own number.
    const int place = isTaken ? At(ranks, i) : i + 1;  // may be shared
    step.Find<Image>("Mark")->SetPicture(FindPicture("place-" + std::to_string(place)));
    step.Find("Holder")->SetActive(isTaken);
    // Cleared before the loop may skip the step, or the name from the board shown before would
    // stay.
    step.Find<Label>("HolderName")->SetText("");
    if (!isTaken) continue;
    const TRanking& row = result.rankings(i);
    step.Find("Figure")->SetActive(!isClan);
    if (!isClan) step.Find<UnitFigure>("Figure")->Show(row.player());
    step.Find<Image>("Emblem")->SetPicture(isClan ? EmblemOf(row.clan()) : nullptr);
    step.Find<Label>("HolderName")->SetLiteralText(isClan ? row.clan().name() : row.player().public_().name());
  }
}

// Needs the board that Show stored. The duel ladder has its own screen for tiers; other boards
// pass their item id, not their rankingID.
void RankingSheet::OnRewardInfo() {
  OpenScreen(PageOf(*board) == BoardPage::RANK_HONOR ? "Popup_RankHonor_TierInfo:1"
                                                     : "Popup_RankRewardInfo:" + std::to_string(board->id));
}
