// Other clans: those that a player without one could join, or all.
#include "data/Localizer.h"
#include "engine/controls/CustomToggle.h"
#include "engine/controls/TextInput.h"
#include "features/clan/Clan.h"
#include "features/clan/ClanCells.h"
#include "features/clan/ClanRules.h"
#include "features/clan/home/ClanTab.h"
#include "net/messages/clans.pb.h"
#include "shell/Ask.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITableView.h"

struct ClanFilter {
  int languageIndex = 0;  // any
  bool isJoinable = false;
};

class Popup_ClanFilter : public UIPopup {
  FIELDS(UIPopup, selectorLanguage, toggleJoinable)
 public:
  void Initialize(ClanFilter filter, OwnedCall<ClanFilter> onChosen) {
    chosen = std::move(onChosen);
    selectorLanguage->SetSilently(filter.languageIndex);
    toggleJoinable->SetIsOnWithoutNotify(filter.isJoinable);
  }
  void Created() override {
    UIPopup::Created();
    FillLanguages(*selectorLanguage);
  }
  void OnOK() override {
    UIPopup::OnOK();
    chosen({selectorLanguage->Value(), toggleJoinable->IsOn()});
  }

 private:
  Ref<CustomDropdown> selectorLanguage;
  Ref<CustomToggle> toggleJoinable;
  OwnedCall<ClanFilter> chosen;
};
REGISTER(Popup_ClanFilter)

class Tab_Clan_Search : public ClanTab {
  FIELDS(ClanTab, table, input, goWelcome, goWithoutClan)
  ACTIONS(OnSearchClan, OnCreate, OnFilter, OnSort, OnRequestList)
 public:
  void Initialize(IGoodsViewer&) override {
    const bool isInClan = bool(MyPlayer::Get()->TClan());
    filter = {.isJoinable = !isInClan};
    goWelcome->SetActive(!isInClan);
    goWithoutClan->SetActive(!isInClan);
    OnSearchClan();
  }

 private:
  void OnSearchClan() {
    network::SearchClans request;
    request.set_keyword(input->Value());
    request.set_only_joinable(filter.isJoinable);
    if (auto* language = Localizer::Get().TryGetPlain(Utility::SFormat("ChannelLanguage_{0}", filter.languageIndex))) {
      request.set_language(*language);
    }
    Load(this, request, [this](const network::SearchClans::Result& result) {
      clans.assign(result.clans().begin(), result.clans().end());
      InitTable();
    });
  }

  void InitTable() {
    table->Initialize(this, clans, [this](int row, Node& cell) { Clan::RefreshClan(cell, At(clans, row), 1); });
  }

  void OnCreate() {
    if (Clan::CheckNotRestricted()) OpenScreen("Popup_CreateClan");
  }

  void OnFilter() {
    auto chosen = [this](ClanFilter to) {
      filter = to;
      if (Alive()) OnSearchClan();
    };
    GameManager::Get().ShowPopup<Popup_ClanFilter>()->Initialize(filter, {this, chosen});
  }

  void OnSort() {
    sortType = NextSortType(sortType);
    SortClans(clans, sortType);
    InitTable();
  }

  void OnRequestList() { OpenScreen("Popup_ClanRequestList"); }

  Ref<UITableView> table;
  Ref<TextInput> input;
  Ref<Node> goWelcome, goWithoutClan;

  ClanFilter filter;
  std::vector<network::TClanStub> clans;
  ClanSortType sortType = ClanSortType::NAME;
};
REGISTER(Tab_Clan_Search)
