// Every board of the game: a tab each, the best three on a podium, all rows, and the player's own.
#include "core/Parse.h"
#include "core/RankingIDs.h"
#include "features/ranking/Rankings.h"
#include "features/social/players/Players.h"
#include "items/ClanEmblem.h"
#include "items/cells/Cell_Player.h"
#include "net/messages/rankings.pb.h"
#include "net/records/Rankings.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/TextTimeLeft.h"
#include "units/body/UnitFigure.h"

using network::TRanking;

REGISTER(RankMark)

void RankMark::Show(int rank) {
  const int mark = rank >= 1 && rank <= 3 ? rank : 4;
  for (int i = 1; i <= 4; i++) node->Find(std::to_string(i))->SetActive(i == mark);
  txtRank->SetLiteralText(rank < 1 ? "-" : std::to_string(rank));
}

void GetRankings(Component* owner, const network::GetRankings& request, RankingsCallback done, bool scoreFloat) {
  Load(owner, request,
       [done, scoreFloat](const network::GetRankings::Result& result) { done(PlacesOf(result, scoreFloat), result); });
}

namespace {

const Picture* EmblemOf(const network::TClanStub& clan) {
  const ResourceItem* emblem = GetClanEmblem(clan.emblem_id());
  return emblem ? emblem->sprite.Get() : nullptr;
}

void ShowDetails(const ResourceItem& board, const TRanking& row) {
  if (!ListsClans(board)) return ShowPlayerInfo(row.player().id());
  if (row.clan().id() > 0) OpenScreen("Popup_ClanInfo:" + std::to_string(row.clan().id()));
}

// What the server leaves out of it, the player knows.
TRanking OwnRow(const network::GetRankings::Result& result) {
  const MyPlayer& me = *MyPlayer::Get();
  TRanking row = result.my_ranking();
  if (!row.has_player()) *row.mutable_player() = *me.TPlayer();
  if (!row.player().has_details()) row.mutable_player()->mutable_details()->set_power(playState.power);
  row.clear_clan();
  if (const RecordPtr<network::TClan>& clan = me.TClan()) {
    row.mutable_clan()->set_id(clan->id());
    row.mutable_clan()->set_name(clan->name());
    row.mutable_clan()->set_emblem_id(clan->emblem_id());
    row.mutable_clan()->set_level(clan->level());
  }
  return row;
}

}  // namespace

class Cell_Ranking : public Component {
  FIELDS(Component, mark, cellPlayer, txtDesc, goClan, imgClanIcon, txtClanName, txtClanLevel, goNone, goScore, imgTier,
         txtType, txtValue)
 public:
  void Show(const ResourceItem& board, const TRanking& row, int rank);

 private:
  void ShowPlayer(const ResourceItem& board, const network::TPlayer& player);
  void ShowClan(const network::TClanStub& clan);

  Ref<RankMark> mark;
  Ref<Cell_Player> cellPlayer;
  Ref<Node> goClan, goNone, goScore;
  Ref<Image> imgClanIcon, imgTier;
  Ref<Label> txtDesc, txtClanName, txtClanLevel, txtType, txtValue;
};
REGISTER(Cell_Ranking)

void Cell_Ranking::Show(const ResourceItem& board, const TRanking& row, int rank) {
  const bool isClan = ListsClans(board), isNobody = isClan && !row.has_clan();
  goNone->SetActive(isNobody);
  mark->node->SetActive(!isNobody);
  goScore->SetActive(!isNobody);
  goClan->SetActive(isClan && !isNobody);
  cellPlayer->node->SetActive(!isClan);
  mark->Show(rank);
  isClan ? ShowClan(row.clan()) : ShowPlayer(board, row.player());

  const ScoreTexts score = DescribeScore(board, row, rank);
  txtType->SetLiteralText(score.type);
  txtValue->SetText(score.value);
  const ItemRank* tier = PageOf(board) == BoardPage::RANK_HONOR && rank > 0 ? GetRank(RankPointOf(row)) : nullptr;
  imgTier->SetPicture(tier ? tier->sprite.Get() : nullptr);
  node->Get<Button>()->SetOnClick(this, [board = &board, row] { ShowDetails(*board, row); });
}

void Cell_Ranking::ShowPlayer(const ResourceItem& board, const network::TPlayer& player) {
  using namespace RankingIDs;
  cellPlayer->Refresh(player.public_());
  txtDesc->SetLiteralText(PageOf(board) == BoardPage::POWER ? player.details().introduction() : "");
  const bool isOfWorlds = board.rankingID == PLAYER_WORLD_LEVEL || board.rankingID == PLAYER_WORLD_LEVEL_WITH_TIMESTAMP;
  if (!isOfWorlds || player.public_().world_level() > 0) return;
  mark->Show(0);
  mark->txtRank->SetText(L("Popup_Ranking_OutOfRank"));
}

void Cell_Ranking::ShowClan(const network::TClanStub& clan) {
  imgClanIcon->SetPicture(EmblemOf(clan));
  txtClanName->SetLiteralText(clan.name());
  txtClanLevel->SetText(Utility::SFormat("Lv.{0}", clan.level()));
}

class Popup_Ranking : public UIPopup {
  FIELDS(UIPopup, tab, goPodium, txtAbout, txtUntilAt, btRewardInfo, table, cellMyInfo)
  ACTIONS(OnRewardInfo)
 public:
  void Initialize(const BoardChoice& choice);
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Started() override;
  void Refresh() override;

 private:
  struct Standings {
    std::vector<int> ranks;
    network::GetRankings::Result result;
  };

  const ResourceItem& Board() { return *At(boards, tab->Selected()); }
  void RequestStandings();
  void ShowCountdown();
  void ShowStandings();
  void ShowPodium(const Standings& standings);
  void OnRewardInfo();

  Ref<UITabBar_Old> tab;
  Ref<Node> goPodium;
  Ref<Label> txtAbout;
  Ref<TextTimeLeft> txtUntilAt;
  Ref<AnimatedButton> btRewardInfo;
  Ref<UITableView> table;
  Ref<Cell_Ranking> cellMyInfo;

  bool isChosen = false;
  std::vector<const ResourceItem*> boards;
  std::map<int, Standings> known;  // by board: but for power they stay in sight while it is asked for again
};
REGISTER(Popup_Ranking)

void ShowRankings(const BoardChoice& choice) { GameManager::Get().ShowPopup<Popup_Ranking>()->Initialize(choice); }

void Popup_Ranking::InitializeUsingToken(const std::vector<std::string>& tokens) {
  auto number = [&](int i) { return Utility::TryParse<int>(Utility::GetSafe(tokens, i)).value_or(0); };
  const std::string first = Utility::GetSafe(tokens, 0);
  Initialize({.rankingID = number(0),
              .group = first == "GROUP" ? number(1) : 0,
              .tag = first == "CLAN" ? Tag::RANKING_GROUP_CLAN : Tag::UNKNOWN});
}

void Popup_Ranking::Initialize(const BoardChoice& choice) {
  isChosen = true;
  boards = ChooseBoards(choice);
  if (boards.empty()) return;
  if (choice.rankingID > 0) boards.resize(1);
  const int count = int(boards.size());
  tab->AllocateTabs(count);
  for (int i = 0; i < count; i++) tab->GetTab(i)->label->SetText(At(boards, i)->name);
  const bool isGeneral = choice.rankingID <= 0 && choice.group <= 0 && choice.tag == Tag::UNKNOWN;
  tab->node->SetActive(count > 1 || isGeneral);
  tab->SelectSilently(choice.showClanRankings && PageOf(*boards.back()) == BoardPage::CLAN ? count - 1 : 0);
}

void Popup_Ranking::Started() {
  if (!isChosen) Initialize({});
  tab->onChanged.Set(this, [this] {
    table->ScrollsToTop();
    Redraw();
    RequestStandings();
  });
  UIPopup::Started();
  if (IsOpen()) RequestStandings();
}

void Popup_Ranking::RequestStandings() {
  if (PageOf(Board()) == BoardPage::POWER) known.erase(Board().id);
  auto take = [this, id = Board().id](const std::vector<int>& ranks, const network::GetRankings::Result& result) {
    known[id] = {ranks, result};
  };
  GetRankings(this, RequestFor(Board()), take, ComparesFloats(Board()));
}

void Popup_Ranking::Refresh() {
  if (boards.empty() || PageOf(Board()) == BoardPage::NONE) return Hide();
  btRewardInfo->node->SetActive(!Board().addItemGroups.empty());
  ShowCountdown();
  ShowStandings();
}

void Popup_Ranking::ShowCountdown() {
  const double target = GetCountdownTarget(Board());
  const bool isAhead = target > worldClock.ServerTime();
  txtUntilAt->isEndText = PageOf(Board()) == BoardPage::RANK_HONOR;
  txtUntilAt->node->Parent()->SetActive(isAhead || txtUntilAt->isEndText);
  txtUntilAt->SetEndAction(this, [this, isAhead] {
    if (isAhead) RequestStandings();
  });
  txtUntilAt->SetTargetTimeAt(target);
}

void Popup_Ranking::ShowStandings() {
  const ResourceItem* board = &Board();
  const bool isKnown = known.contains(board->id);
  const auto standings = std::make_shared<const Standings>(isKnown ? known[board->id] : Standings());
  const network::GetRankings::Result& result = standings->result;
  const BoardPage page = PageOf(*board);
  const bool isSilent = page == BoardPage::GENERIC && board->addItemGroups.empty();
  txtAbout->SetText(isSilent                    ? ""
                    : page == BoardPage::WEEKLY ? L(board->desc, std::max<int64_t>(result.score_sum(), 0))
                                                : std::string(board->desc));
  table->node->opacity = cellMyInfo->node->opacity = isKnown ? 1 : 0;
  table->Initialize(this, result.rankings_size(), [board, standings](int row, Cell_Ranking& cell) {
    cell.Show(*board, standings->result.rankings(row), At(standings->ranks, row));
  });
  cellMyInfo->Show(*board, OwnRow(result), result.my_rank());
  ShowPodium(*standings);
}

void Popup_Ranking::ShowPodium(const Standings& standings) {
  const bool isClan = ListsClans(Board());
  for (int i = 0; i < 3; i++) {
    Node& step = *goPodium->Find("Step" + std::to_string(i + 1));
    const bool isTaken = i < standings.result.rankings_size();
    step.Find("Holder")->SetActive(isTaken);
    step.Find<Label>("HolderName")->SetText("");
    if (!isTaken) continue;
    const TRanking& row = standings.result.rankings(i);
    step.Find<Image>("Mark")->SetPicture(
        FindPicture("place-" + std::to_string(At(standings.ranks, i))));  // may be shared
    step.Find("Figure")->SetActive(!isClan);
    if (!isClan) step.Find<UnitFigure>("Figure")->Show(row.player());
    step.Find<Image>("Emblem")->SetPicture(isClan ? EmblemOf(row.clan()) : nullptr);
    step.Find<Label>("HolderName")->SetLiteralText(isClan ? row.clan().name() : row.player().public_().name());
  }
}

void Popup_Ranking::OnRewardInfo() {
  OpenScreen(PageOf(Board()) == BoardPage::RANK_HONOR ? "Popup_RankHonor_TierInfo:1"
                                                      : "Popup_RankRewardInfo:" + std::to_string(Board().id));
}
