// The ladder's lobby: the season and the search for an opponent, the teams, and the guide that sets those up.
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "core/RoomMode.h"
#include "core/ServerMoment.h"
#include "engine/controls/CustomToggle.h"
#include "features/progression/conversations/Conversations.h"
#include "features/ranking/Rankings.h"
#include "features/ranking/ladder/LadderParts.h"
#include "features/ranking/teams/TeamEditor.h"
#include "modes/join/Popup_Raid_BuyTicket.h"
#include "net/StatusCode.h"
#include "net/messages/rankings.pb.h"
#include "net/records/Parameters.h"
#include "net/records/Rankings.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/popups/Popup_Text.h"

ENUM(LadderTab, BATTLE, OFFENCE, DEFENSE)

static GameManager& Game() { return GameManager::Get(); }

static network::SetRankHonorPreset ToSave(int index, const Team& team) {
  network::SetRankHonorPreset request;
  request.set_idx(index);
  *request.mutable_preset() = team;
  return request;
}

class Popup_RankHonor : public UIPopup {
  FIELDS(UIPopup, tab, txtSeason, imgTicket, txtTickets, txtTimeLeft, stands, panelMain, txtStreak, btTierInfo, gauge,
         btEvent, toggleAutoMode, btDailyReward, btMatch, panelMatchPrice, txtTimeLeftMatch, panelTeamSettings, slots,
         tabOffencePreset, btCopyOffence, panelReset, panelGuide, goGuideCharacterEquipped, goGuideWeaponEquipped,
         groupHighlighter)
  ACTIONS(OnTierInfo, OnEvent, OnShop, OnRanking, OnDetailInfo, OnAutoMode, OnMatch, OnCopyOffence, OnResetEquipment,
          OnResetPet, OnGuideConfirm)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED, MY_ACHIEVEMENT_UPDATED)
 public:
  using Tab = LadderTab;
  static constexpr int DIALOG_GUIDE_OFFENCE = 12300, DIALOG_GUIDE_OFFENCE_DONE = 12400, DIALOG_GUIDE_DEFENSE = 12400,
                       DIALOG_GUIDE_DEFENSE_DONE = 12500, DIALOG_GUIDE_EXCEPTION = 12600;

  void Started() override {
    const Verdict mayEnter = CheckRequirements(*MyPlayer::Get());
    if (!mayEnter) Game().ShowAlert(TextOf(mayEnter));
    if (!mayEnter || !DuelLadder::Season().row) return Hide();
    const Ladder::Guides due = Ladder::ShowGuide();
    isGuiding = DuelLadder::Playable() && due.Any();
    if (isGuiding) tab->SelectSilently(due.offence ? Tab::OFFENCE : Tab::DEFENSE);
    AskStreak();
    UIPopup::Started();
    tab->onChanged.Set(this, [this] { HandleTabChanged(); });
    tabOffencePreset->onChanged.Set(this, [this] {
      Game().ShowToast(L("Popup_RankHonor_Content_OffencePreset_Select", tabOffencePreset->Selected() + 1));
      Redraw();
    });
    if (DuelLadder::Playable()) AfterFrames(this, 1, [this] { Begin(); });  // the screen itself is enough for one frame
  }

  void Refresh() override {
    const bool isBattle = tab->Value<Tab>() == Tab::BATTLE;
    RefreshSeason();
    RefreshTicketCount();
    panelMain->SetActive(isBattle);
    panelTeamSettings->SetActive(!isBattle);
    btMatch->node->SetActive(isBattle);
    if (isBattle) panelGuide->SetActive(false);
    txtStreak->node->SetActive(isBattle);
    stands->Show(Ladder::MyItemsOf(ShownTeam()));
    isBattle ? RefreshBattle() : RefreshTeam();
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::MY_PLAYER_UPDATED && DuelLadder::Playable() && !isGuiding) InitTierChange();
  }

  void LateUpdate() override {
    if (panelMain->IsActive() && toggleAutoMode->IsOn() != Ladder::autoMode)
      Redraw();  // it has ended on another screen
  }

  void OnCancel() override {
    auto leave = [this] {
      Ladder::autoMode = false;
      UIPopup::OnCancel();
    };
    if (DuelLadder::Playable() && Ladder::ShowGuide().Any())
      Confirm(this, L("Popup_RankHonor_Content_ExitWhileGuide"), leave);
    else
      leave();
  }

  void Hide() override {
    BadgeSource::AskAgain("RankHonor");  // the season may have turned meanwhile
    UIPopup::Hide();
  }

 private:
  void AskStreak() {
    static constexpr int mostShown = 999;
    network::GetMatches request = About<network::GetMatches>(MyPlayer::Get()->ID());
    request.set_mode(RoomMode::RANK_HONOR);
    request.set_latest_away_match(true);
    auto worked = [this, myID = request.player_id()](const network::GetMatches::Result& result) {
      if (result.matches().empty()) return;
      const int streak = std::min(result.matches(0).repetition(), mostShown);
      if (streak < 2 || !HasWon(result.matches(0), myID)) return;
      txtStreak->SetText(L("Popup_RankHonor_Content_Streak", streak));
      txtStreak->tones = GetWinStreaksColor(streak);
    };
    Load(this, request, worked, {.tellsLoss = true, .withLoading = false});
  }

  void Begin() {
    if (isGuiding) {
      ShowConversation(tab->Value<Tab>() == Tab::OFFENCE ? DIALOG_GUIDE_OFFENCE : DIALOG_GUIDE_DEFENSE);
      return;
    }
    // An empty request puts who has a team on the ladder.
    if (Ladder::RankPoint() == 0)
      Load(this, network::SetRankHonorPreset(), [this](auto&) { Redraw(); }, {.withLoading = false});
    if (!Ladder::autoMode) return;
    if (Ladder::HasTicket()) return FindOpponent();
    Game().ShowAlert(L("Popup_RankHonor_Content_AutoMode_Canceled"))->onHide.Add(this, [this] {
      Ladder::autoMode = false;
      Redraw();
    });
  }

  // A guide that is due keeps the player on its tab.
  void HandleTabChanged() {
    const Ladder::Guides due = Ladder::ShowGuide();
    const Tab allowed = !DuelLadder::Playable() ? Tab::BATTLE : due.offence ? Tab::OFFENCE : Tab::DEFENSE;
    if (due.Any() && tab->Value<Tab>() != allowed) {
      tab->SelectSilently(allowed);
      if (DuelLadder::Playable())
        ShowConversation(DIALOG_GUIDE_EXCEPTION);
      else
        Game().ShowToast(L("Popup_RankHonor_Content_ComingSoon"));
    }
    Redraw();
  }

  // --- The battle tab

  void RefreshSeason() {
    const LadderSeason season = DuelLadder::Season();
    const bool isAhead = season.startAt && *season.startAt > worldClock.ServerDateTime();
    const std::optional<DateTime> end = season.isRunning ? season.untilAt
                                        : isAhead        ? season.startAt
                                                         : season.nextStartAt;
    const ServerMoment target = end ? ServerMoment(worldClock, *end) : ServerMoment();
    txtSeason->SetText(season.row->name);
    txtTimeLeft->formatKey = season.isRunning ? "Popup_RankHonor_Content_Timer_F" : "Popup_RankHonor_Content_Timer_F2";
    txtTimeLeft->isEndText = !season.isRunning;
    txtTimeLeft->SetEndAction(this, [this, isDue = target.IsAhead()] {
      if (isDue) Redraw();
    });
    txtTimeLeft->SetTargetTimeAt(target);
  }

  void RefreshBattle() {
    const MyPlayer& me = *MyPlayer::Get();
    const bool isPlayable = DuelLadder::Playable();
    const int ofLastSeason = LastSeasonPoints(*me.GetOrCreateItem(ItemIDs::RANK_HONOR, {.checkUntilAt = false}));
    if (!isPlayable) {
      ofLastSeason == 0 ? gauge->Clear() : gauge->SetRankPoint(ofLastSeason);
    } else if (!counting.IsRunning()) {
      gauge->SetRankPoint(Ladder::LastCheckRankPoint.Get());
      if (!isGuiding) InitTierChange();
    }
    btTierInfo->SetBadges(!tierInfoShown.Get());
    btEvent->node->SetActive(isPlayable);
    btEvent->SetBadges(Ladder::CheckRewardAvailable());
    toggleAutoMode->node->Parent()->SetActive(isPlayable);
    toggleAutoMode->SetIsOnWithoutNotify(Ladder::autoMode);

    const bool isRewardDue =
        CounterPeriod(*me.GetOrCreateItem(ItemIDs::RANK_HONOR_DAILY_REWARD)) != DateManager::GetTodayDate();
    btDailyReward->SetInteractable(isRewardDue && isPlayable);
    btDailyReward->SetOnClickDisabled(this, [isRewardDue, isPlayable] {
      if (!isPlayable) Utility::ToToast("Popup_RankHonor_Content_ComingSoon");
      if (!isRewardDue) Utility::ToToast("Popup_RankHonor_Content_DailyRewardNotAvailable");
    });
    btMatch->GetInteractor().Update(isPlayable, "Popup_RankHonor_Content_ComingSoon").Apply();
    RefreshMatchPrice();
  }

  void RefreshTicketCount() { ShowTickets(*imgTicket, *txtTickets); }

  void RefreshMatchPrice() {
    panelMatchPrice->SetActive(Ladder::SearchPrice() != 0);
    ShowSearchPrice(*panelMatchPrice);
    ShowSearchCooldown(*txtTimeLeftMatch, this, [this] { Redraw(); });
  }

  void InitTierChange() {
    if (counting.IsRunning()) return;
    const int from = Ladder::LastCheckRankPoint.Get(), to = Ladder::RankPoint();
    const PointNews news = TakePointNews();
    if (news == PointNews::NONE) return;
    if (news == PointNews::PLACEMENT) ShowPlacement(to, DuelLadder::Season().number);
    const bool isSeen = news == PointNews::COUNT && !Game().GetPopup("Popup_RankHonor_Matching");
    isSeen ? void(counting = Run(ApplyRankPoint(from, to))) : gauge->SetRankPoint(to);
  }

  Routine ApplyRankPoint(int from, int to) {
    Ladder::LastCheckRankPoint.Set(to);
    const ItemRank *before = GetRank(from), *now = GetRank(to);
    if (!before || !now) co_return;
    const bool isNewTier = before->level != now->level;
    groupHighlighter->SetActive(isNewTier);
    FadeTo(groupHighlighter.Get(), 0.75f, 0.33f).From({0, 0});
    co_await gauge->Count(from, to);
    if (isNewTier) {
      co_await Seconds(0.34);
      ShowTierChange(now, before->level < now->level);
    }
    groupHighlighter->SetActive(false);
    gauge->SetRankPoint(to);
  }

  void OnTierInfo() {
    OpenScreen("Popup_RankHonor_TierInfo");
    tierInfoShown.Set(true);
    btTierInfo->SetBadges(false);
  }

  void OnEvent() { OpenScreen("Popup_Board_F2:" + std::to_string(DuelLadder::Season().row->eventID)); }
  void OnShop() { OpenScreen("Popup_EventShop:" + std::to_string(ItemIDs::RANK_HONOR_EVENT_SHOP)); }
  void OnRanking() { ShowRankings({.rankingID = RankingIDs::RANK_HONOR}); }

  void OnDetailInfo() {
    const std::string key = "Popup_RankHonor_Content_Detail";
    auto page = [&](const char* format) { return L(Utility::SFormat(format, key, selectedChainID.Get())); };
    Game().ShowPopup<Popup_Text>()->Initialize(L(key), {L(key + "_Tab1"), L(key + "_Tab2")},
                                               {page("{0}_Text1_Server{1}"), page("{0}_Text2_Server{1}")});
  }

  void OnAutoMode() {
    Ladder::autoMode = toggleAutoMode->IsOn();
    if (Ladder::autoMode) Game().ShowToast(L("Popup_RankHonor_Content_AutoMode_Ready"));
  }

  void OnMatch() {
    if (Ladder::HasTicket()) return FindOpponent();
    Game().ShowPopup<Popup_Raid_BuyTicket>()->Initialize(*Ladder::Ticket());
    Game().ShowToast(L(std::to_string(StatusCode::NOT_ENOUGH_TICKET)));
  }

  // The reply opens the opponent's screen by itself.
  void FindOpponent() {
    if (IsAsking(this)) return;
    auto end = [waiting = OpenScreen("Popup_Matching")] {
      if (waiting) waiting->Hide();
    };
    Ask(this, network::GetRankHonorOpponent(), [end](auto&) { end(); },
        {.failed = end, .withLoading = false, .outlives = true});
  }

  // --- The teams

  int ShownIndex() { return tab->Value<Tab>() == Tab::DEFENSE ? defenseTeam : tabOffencePreset->Selected() + 1; }

  // Null unless the guide runs on this tab
  Team* GuidedTeam() {
    if (tab->Value<Tab>() == Tab::OFFENCE && Ladder::ShowGuide().offence) return &guideOffence;
    return tab->Value<Tab>() == Tab::DEFENSE && Ladder::ShowGuide().defense ? &guideDefense : nullptr;
  }

  Team TeamOf(int index) {
    auto found = edited.find(index);
    return found == edited.end() ? Ladder::MyTeam(index) : found->second;
  }

  Team ShownTeam() { return GuidedTeam() ? *GuidedTeam() : TeamOf(ShownIndex()); }

  void RefreshTeam() {
    const Team team = ShownTeam();
    const bool isGuided = GuidedTeam();
    panelGuide->SetActive(isGuided);
    panelReset->SetActive(!isGuided);
    tabOffencePreset->node->SetActive(tab->Value<Tab>() == Tab::OFFENCE && !isGuided);
    btCopyOffence->node->SetActive(tab->Value<Tab>() == Tab::DEFENSE);
    goGuideCharacterEquipped->SetActive(HasAllCharacters(team));
    goGuideWeaponEquipped->SetActive(HasAllWeapons(team));
    slots->Show(Ladder::MyItemsOf(team), this, [this](const std::string& editor) {
      EditTeam(editor, ShownTeam(), {this, [this](const Team& edited) { KeepTeam(edited); }});
    });
  }

  void KeepTeam(const Team& team) {
    if (!IsOpen() || !MyPlayer::Get()) return;
    if (!GuidedTeam()) return Save(ShownIndex(), team);
    *GuidedTeam() = team;
    Redraw();
  }

  // One may go on with the next slot meanwhile.
  void Save(int index, const Team& team) {
    edited[index] = team;
    Redraw();
    auto end = [=, this, sent = team.SerializeAsString()] {
      const auto known = edited.find(index);  // it may have changed again
      if (known != edited.end() && known->second.SerializeAsString() == sent) edited.erase(known);
      Redraw();
    };
    Load(this, ToSave(index, team), [end](auto&) { end(); }, {.failed = end});
  }

  void SaveGuided(int index, const Team& team, std::function<void()> saved) {
    Ask(this, ToSave(index, team), [saved](auto&) { saved(); });
  }

  void OnCopyOffence() {
    const int number = tabOffencePreset->Selected() + 1;
    Confirm(this, L("Popup_RankHonor_Content_CopyOffence_Confirm", number),
            [this, number] { KeepTeam(TeamOf(number)); });
  }

  void OnResetEquipment() {
    Team team = ShownTeam();
    team.clear_clothes_item_ids();
    ConfirmReset("Popup_RankHonor_Content_PanelReset_Equipment_Confirm", Padded(team));
  }

  void OnResetPet() {
    Team team = ShownTeam();
    team.set_pet_item_id(0);
    team.set_combat_pet_item_id(0);
    team.set_combat_pet_weapon_item_id(0);
    ConfirmReset("Popup_RankHonor_Content_PanelReset_Pet_Confirm", team);
  }

  void ConfirmReset(const std::string& key, const Team& team) {
    Confirm(this, ShownIndex() == defenseTeam ? L(key + "2") : L(key, ShownIndex()), [this, team] { KeepTeam(team); });
  }

  void OnGuideConfirm() {
    if (IsAsking(this) || !GuidedTeam()) return;
    if (!HasAllCharacters(*GuidedTeam()) || !HasAllWeapons(*GuidedTeam()))
      return void(ShowConversation(DIALOG_GUIDE_EXCEPTION));
    if (tab->Value<Tab>() == Tab::OFFENCE) return SaveOffence(teamCount - 1);
    SaveGuided(defenseTeam, guideDefense, [this] {
      tab->SelectSilently(Tab::BATTLE);  // the saved teams may come after the reply
      Redraw();
      ShowConversation(DIALOG_GUIDE_DEFENSE_DONE,
                       {.hidden = {this, [this](const DialogAnswers&) { InitTierChange(); }}});
    });
  }

  // Into all three, the last one first.
  void SaveOffence(int index) {
    if (index > defenseTeam) return SaveGuided(index, guideOffence, [this, index] { SaveOffence(index - 1); });
    tab->SelectSilently(Tab::DEFENSE);
    Redraw();
    ShowConversation(DIALOG_GUIDE_OFFENCE_DONE);
  }

  Ref<UITabBar_Old> tab, tabOffencePreset;
  Ref<Label> txtSeason, txtTickets, txtStreak;
  Ref<Image> imgTicket;
  Ref<TextTimeLeft> txtTimeLeft, txtTimeLeftMatch;
  Ref<TeamStands> stands;
  Ref<TeamSlots> slots;
  Ref<TierGauge> gauge;
  Ref<CustomToggle> toggleAutoMode;
  Ref<AnimatedButton> btTierInfo, btEvent, btDailyReward, btMatch, btCopyOffence;
  Ref<Node> panelMain, panelMatchPrice, panelTeamSettings, panelReset, panelGuide, goGuideCharacterEquipped,
      goGuideWeaponEquipped, groupHighlighter;

  static inline GamePrefs<bool> tierInfoShown{
      "Popup_RankHonor_TierInfoShown", false, {.autoSave = true, .eachChain = true}};
  bool isGuiding = false;                                     // a guide was due when it opened
  Team guideOffence = Padded({}), guideDefense = Padded({});  // nothing of them is sent before the confirmation
  std::map<int, Team> edited;                                 // by its index, until the player's record has it
  RoutineHandle counting;
};
REGISTER(Popup_RankHonor)
