// Every board of the game, a tab each.
#include "core/Parse.h"
#include "features/ranking/boards/RankingSheet.h"
#include "net/messages/rankings.pb.h"
#include "net/records/Rankings.h"
#include "shell/Ask.h"
#include "ui/lists/UITabBar_Old.h"

REGISTER(RankMark)

void RankMark::Show(int rank) {
  // The children named "1" to "4" must all exist. The fourth serves every other rank, also that of
  // somebody without a place.
  const int mark = rank >= 1 && rank <= 3 ? rank : 4;
  for (int i = 1; i <= 4; i++) node->Find(std::to_string(i))->SetActive(i == mark);
  txtRank->SetLiteralText(rank < 1 ? "-" : std::to_string(rank));
}

// The places are worked out from the rows before `done` runs, so callers need not count ties
// themselves. `scoreFloat` must fit the board, or the wrong score field is compared.
void GetRankings(Component* owner, const network::GetRankings& request, RankingsCallback done, bool scoreFloat) {
  Load(owner, request,
       [done, scoreFloat](const network::GetRankings::Result& result) { done(PlacesOf(result, scoreFloat), result); },
       {.tellsLoss = true});
}

// A board with a page of its own stands among the general ones.
struct RankingPage {
  RECORD(itemDataID, page)

  int itemDataID = 0;
  Ref<RankingSheet> page;
};

// Refresh draws what `known` has for the selected board, and RequestStandings fills it. Tabs and
// `boards` share their index.
class Popup_Ranking : public UIPopup {
  FIELDS(UIPopup, tab, tabDefaultPage, tabPages)
 public:
  void Initialize(const BoardChoice& choice) {
    // Set even if no board is found; otherwise Started would replace a failed choice with the
    // general boards.
    isChosen = true;
    std::vector<int> withPages;
    for (const RankingPage& one : tabPages) withPages.push_back(one.itemDataID);
    boards = ChooseBoards(choice, withPages);
    if (boards.empty()) return;
    // Several rows may have the same rankingID; only the first by order is shown.
    if (choice.rankingID > 0) boards.resize(1);
    const int count = int(boards.size());
    tab->AllocateTabs(count);
    for (int i = 0; i < count; i++) tab->GetTab(i)->label->SetText(At(boards, i)->name);
    const bool isGeneral = choice.rankingID <= 0 && choice.group <= 0 && choice.tag == Tag::UNKNOWN;
    // A single chosen board needs no tab bar, but the general list keeps it even with one tab.
    tab->node->SetActive(count > 1 || isGeneral);
    // No request is needed here, since Started sends the first one.
    tab->SelectSilently(choice.showClanRankings && PageOf(*boards.back()) == BoardPage::CLAN ? count - 1 : 0);
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    Initialize({.rankingID = Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0)});
  }

  void Started() override {
    if (!isChosen) Initialize({});
    tab->onChanged.Set(this, [this] {
      // Page() already means the newly selected tab here. What is known of it is drawn at once,
      // before the server answers.
      Page().ScrollsToTop();
      Redraw();
      RequestStandings();
    });
    UIPopup::Started();
    // Board() needs at least one board. Refresh hides the popup when there is none, so nothing may
    // be asked once it is closed.
    if (IsOpen()) RequestStandings();
  }

  void Refresh() override {
    if (boards.empty() || PageOf(Board()) == BoardPage::NONE) return Hide();
    RankingSheet& page = Page();
    tabDefaultPage->node->SetActive(&page == tabDefaultPage.Get());
    for (const RankingPage& one : tabPages) one.page->node->SetActive(one.page.Get() == &page);
    page.onPeriodEnded = [this] { RequestStandings(); };
    // For a board not yet asked for, this puts an empty pointer into the map, which the sheet
    // draws as still loading.
    page.Show(Board(), known[Board().id]);
  }

 private:
  const ResourceItem& Board() { return *At(boards, tab->Selected()); }

  // Boards without an entry in `tabPages` share the default page, so a sheet must be able to
  // change from one board to another.
  RankingSheet& Page() {
    auto own = std::ranges::find(tabPages, Board().id, &RankingPage::itemDataID);
    return own == tabPages.end() ? *tabDefaultPage : *own->page;
  }

  void RequestStandings() {
    if (PageOf(Board()) == BoardPage::NONE) return;
    if (PageOf(Board()) == BoardPage::POWER) known.erase(Board().id);
    // The id is captured now, because another tab may be selected when the answer arrives; it is
    // still filed under the board it was asked for.
    auto take = [this, id = Board().id](const std::vector<int>& ranks, const network::GetRankings::Result& result) {
      known[id] =
          std::make_shared<const Standings>(ranks, std::make_shared<const network::GetRankings::Result>(result));
    };
    GetRankings(this, RequestFor(Board()), take, ComparesFloats(Board()));
  }

  Ref<UITabBar_Old> tab;
  Ref<RankingSheet> tabDefaultPage;
  std::vector<RankingPage> tabPages;

  bool isChosen = false;
  std::vector<const ResourceItem*> boards;
  // By board: but for power they stay in sight while it is asked for again.
  std::map<int, std::shared_ptr<const Standings>> known;
};
REGISTER(Popup_Ranking)

void ShowRankings(const BoardChoice& choice) { GameManager::Get().ShowPopup<Popup_Ranking>()->Initialize(choice); }
