// The members by their roles, by what they have given and scored, and those who ask to become one.
#include "core/Collections.h"
#include "core/RankingIDs.h"
#include "data/Localizer.h"
#include "engine/elements/Surface.h"
#include "features/clan/Clan.h"
#include "features/clan/ClanCells.h"
#include "features/clan/ClanRules.h"
#include "features/clan/home/ClanTab.h"
#include "features/social/players/Players.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/clans.pb.h"
#include "net/messages/rankings.pb.h"
#include "prefs/GamePrefs.h"
#include "shell/Ask.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

ENUM(ClanMembersPage, LIST, CONTRIBUTION, RAID_SCORE, REQUESTS)
ENUM(ClanScoreSpan, TOTAL, DAILY, WEEKLY)

class Tab_Clan_Members : public ClanTab, public UIAdvancedTableViewDelegate {
  FIELDS(ClanTab, barMembers, txtMembers, txtTotalMembers, tableMembers, barContribution, barScores, tableRanks,
         txtRequest, tableRequest)
  ACTIONS(OnPage, InitContribution, InitRaidScore, OnMembers)
  REDRAWS_ON(MY_CLAN_UPDATED)
 public:
  void Initialize(IGoodsViewer&) override {
    Clan::GetClan();  // others may have joined, left or asked to meanwhile
    AskForScores();
  }

  void Refresh() override {
    if (!MyPlayer::Get()->TClan()) return;
    clan = MyPlayer::Get()->TClan();
    txtMembers->SetText(
        Utility::SFormat("{0} {1}/{2}", L("Popup_Clan_Members"), clan->players_size(), clan->max_players()));
    txtTotalMembers->SetText(L("Popup_Clan_Members_TotalMembers", clan->players_size(), clan->max_players()));
    InitMembers();
    InitRequest();
    barContribution->node->SetActive(Shows(Page::CONTRIBUTION));
    barScores->node->SetActive(Shows(Page::RAID_SCORE));
    if (IsRanking()) RefreshRanks();
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type != GameEventType::MY_CLAN_UPDATED || !node->IsActive()) return;
    if (Shows(Page::REQUESTS)) Clan::CheckRequestPlayers();  // whoever has come shows already
    AskForScores();
  }

 private:
  using Page = ClanMembersPage;
  using Span = ClanScoreSpan;
  struct Board {
    std::optional<std::map<int64_t, int64_t>> scores;  // by player; without them what the clan itself knows
    int asked = 0;                                     // only the reply to the last request is shown
  };
  struct Line {
    int role;
    const network::TPlayer* member;  // null for the heading of the role
  };

  bool Shows(Page page) const { return barMembers->Value<Page>() == page; }
  bool IsRanking() const { return Shows(Page::CONTRIBUTION) || Shows(Page::RAID_SCORE); }

  void OnPage() {
    if (Shows(Page::REQUESTS)) Clan::CheckRequestPlayers();
    Redraw();
  }

  // --- By role

  void InitMembers() {
    lines.clear();
    for (const network::TPlayer* member : SortMembers(*clan, MemberSortType(sortType.Get()))) {
      const int role = member->clan().role();
      if (lines.empty() || lines.back().role != role) lines.push_back({role, nullptr});
      lines.push_back({role, member});
    }
    tableMembers->Initialize(this);
  }

  int NumberOfRowsInSection(int section) override { return int(lines.size()); }
  int PrefabIndexForRow(int section, int row) override { return At(lines, row).member ? 1 : 0; }
  int64_t SubjectOfRow(int section, int row) override {
    return At(lines, row).member ? At(lines, row).member->id() : 0;
  }

  void RefreshCellForRow(int section, int row, Node& cell) override {
    const auto [role, member] = At(lines, row);
    if (!member) return ShowHeading(role, cell);
    cell.Get<Cell_Clan_Member>()->Initialize(
        member, true,
        {.isDarkCell = role == ClanRole::MASTER, .showPremiumCell = !member->private_bag().items().empty()});
  }

  void ShowHeading(int role, Node& heading) {
    const std::string key = role == ClanRole::MASTER       ? "ClanRole_Master"
                            : role == ClanRole::SUB_MASTER ? "ClanRole_SubMaster"
                                                           : "ClanRole_Normal";
    heading.Find<Label>("Text")->SetText(L(key));
    heading.Get<Surface>()->SetLook(role == ClanRole::NORMAL ? "normal" : "master");
    auto help = heading.Find<AnimatedButton>("Help");
    help->node->SetActive(Localizer::Get().TryGetString(key + "_Desc"));
    help->SetOnClick(this, [role] { OpenScreen("Popup_ClanPermission:" + std::to_string(role)); });
    auto sort = heading.Find<AnimatedButton>("Sort");
    sort->node->SetActive(role == ClanRole::NORMAL);
    sort->node->Find<Label>("Label")->SetText(GetSortText(MemberSortType(sortType.Get())));
    sort->SetOnClick(this, [this] {
      sortType.Set(int(NextSortType(MemberSortType(sortType.Get()))));
      Redraw();
    });
  }

  // --- By contribution and by raid score

  // All that a member has given is known with the clan.
  void InitContribution() {
    if (barContribution->Value<Span>() != Span::TOTAL)
      return AskFor(RankingIDs::CLAN_PLAYER_CONTRIBUTION, *barContribution, contributions);
    contributions = {.scores = {}, .asked = contributions.asked + 1};
    Redraw();
  }

  void InitRaidScore() { AskFor(RankingIDs::CLAN_PLAYER_RAID_ITEM, *barScores, raidScores); }

  void AskFor(int rankingID, UITabBar_Old& bar, Board& board) {
    if (!MyPlayer::Get()->TClan()) return;
    network::GetRankings request;
    request.set_type(rankingID);
    request.set_is_clan_rankings(true);
    request.set_daily(bar.Value<Span>() == Span::DAILY);
    request.set_weekly(bar.Value<Span>() == Span::WEEKLY);
    const bool lastCounts = rankingID == RankingIDs::CLAN_PLAYER_RAID_ITEM;
    Load(this, request, [&board, lastCounts, asked = ++board.asked](const network::GetRankings::Result& result) {
      if (asked != board.asked) return;
      std::map<int64_t, int64_t>& scores = board.scores.emplace();
      // Of several rows for a player the last one counts for raids, the first one for contributions.
      for (const network::TRanking& row : result.rankings()) {
        const int64_t id = row.player().id();
        if (lastCounts || !scores.contains(id)) scores[id] = row.score();
      }
    });
  }

  int64_t ScoreOf(const network::TPlayer& member) const {
    const bool isRaid = Shows(Page::RAID_SCORE);
    if (const auto& scores = isRaid ? raidScores.scores : contributions.scores)
      return Utility::GetValueOrDefault(*scores, member.id());
    return isRaid ? 0 : member.public_().clan_contribution();
  }

  void AskForScores() { InitContribution(), InitRaidScore(); }

  void RefreshRanks() {
    const bool isKnown = Shows(Page::CONTRIBUTION) || raidScores.scores;
    const Members ranked = isKnown ? RankMembers(*clan, [this](auto& member) { return ScoreOf(member); }) : Members();
    std::vector<int64_t> values;
    for (const network::TPlayer* member : ranked) values.push_back(ScoreOf(*member));
    // Rows may still scroll in after the clan has changed.
    tableRanks->Initialize(this, ranked, [kept = clan, ranked, values](int row, Cell_Clan_Member& cell) {
      const network::TPlayer* member = At(ranked, row);
      cell.Initialize(member, true,
                      {.contribution = At(values, row), .isDarkCell = member->id() == MyPlayer::Get()->ID()});
    });
  }

  // --- Requests

  void InitRequest() {
    const bool isAllowed = Clan::May(ClanSubMasterPermissionFlag::ALLOW_JOIN_REQUEST);
    barMembers->GetTab(Page::REQUESTS)->node->SetActive(isAllowed);
    if (!isAllowed) return;
    barMembers->GetTab(Page::REQUESTS)->SetBadges(Clan::HasNewRequestPlayers());
    const std::vector<network::TPlayer>& askers = Clan::RequestPlayers();
    txtRequest->SetText(L("Popup_Friends_Requested", int(askers.size())));
    tableRequest->Initialize(this, askers, [this, askers](int row, Cell_Clan_Member& cell) {
      const network::TPlayer& asker = At(askers, row);
      cell.Initialize(&asker, false);
      cell.node->Find<AnimatedButton>("Info")->SetOnClick(this, [id = asker.id()] { ShowPlayerInfo(id); });
      for (bool isAllow : {true, false}) {
        auto button = cell.node->Find<AnimatedButton>(isAllow ? "Allow" : "Deny");
        button->SetInteractable(!IsAsking(this));
        button->SetOnClick(this, [this, asker, isAllow] { AllowJoinRequest(asker, isAllow); });
      }
    });
  }

  void AllowJoinRequest(const network::TPlayer& player, bool isAllow) {
    network::AllowJoinRequest request;
    request.set_player_id(player.id());
    request.set_allow(isAllow);
    auto loaded = [this, player](auto* clan) {
      if (clan) Clan::RemoveRequestPlayer(player);
      Redraw();
    };
    // Who is refused may have joined another clan meanwhile, and goes from the list.
    Ask(this, request, [this, loaded](auto&) { Clan::GetClan({this, loaded}, WithLoading); },
        {.failed = [] { Clan::GetClan({}, WithLoading); }, .lost = [] {}});
  }

  void OnMembers() { Popup_ItemTooltip::Show(L("Tab_Clan_Members_MaxPlayer"), L("Tab_Clan_Members_MaxPlayer_Desc")); }

  Ref<UITabBar_Old> barMembers, barContribution, barScores;
  Ref<Label> txtMembers, txtTotalMembers, txtRequest;
  Ref<UITableView> tableMembers, tableRanks, tableRequest;

  GamePrefs<int> sortType{"Popup_Clan_Members_SortType", 0, {.autoSave = true}};
  RecordPtr<network::TClan> clan;  // into which `lines` point
  std::vector<Line> lines;
  Board contributions, raidScores;
};
REGISTER(Tab_Clan_Members)
