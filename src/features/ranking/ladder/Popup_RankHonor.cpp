// The ladder's lobby: the season and the search for an opponent, the teams, and the guide that sets those up.
#include <map>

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

// Leads through the first teams. Nothing of them is sent before the player confirms it.
class TeamGuide {
 public:
  static LadderTab Tab() {  // where it keeps the player while it is due
    if (!DuelLadder::Playable()) return LadderTab::BATTLE;
    return Ladder::ShowGuide().offence ? LadderTab::OFFENCE : LadderTab::DEFENSE;
  }

  // Null unless it runs there
  Team* On(LadderTab tab) {
    if (tab == LadderTab::OFFENCE && Ladder::ShowGuide().offence) return &offence;
    return tab == LadderTab::DEFENSE && Ladder::ShowGuide().defense ? &defense : nullptr;
  }

  void Save(Component* asker, LadderTab tab, const std::function<void()>& saved) const {
    if (tab == LadderTab::OFFENCE) return SaveOffence(asker, teamCount - 1, saved);
    Ask(asker, ToSave(defenseTeam, defense), [saved](auto&) { saved(); });
  }

 private:
  // Into all three, the last one first.
  void SaveOffence(Component* asker, int index, const std::function<void()>& saved) const {
    if (index == defenseTeam) return saved();
    Ask(asker, ToSave(index, offence), [=, this](auto&) { SaveOffence(asker, index - 1, saved); });
  }

  Team offence = Padded({}), defense = Padded({});
};

// Teams that were changed here, until the player's record has them.
class TeamEdits {
 public:
  Team Of(int index) const {
    auto found = edited.find(index);
    return found == edited.end() ? Ladder::MyTeam(index) : found->second;
  }

  // One may go on with the next slot meanwhile.
  void Save(EventBehaviour* screen, int index, const Team& team) {
    edited[index] = team;
    screen->Redraw();
    auto end = [=, this, sent = team.SerializeAsString()] {
      const auto known = edited.find(index);  // it may have changed again
      if (known != edited.end() && known->second.SerializeAsString() == sent) edited.erase(known);
      screen->Redraw();
    };
    Load(screen, ToSave(index, team), [end](auto&) { end(); }, {.failed = end});
  }

 private:
  std::map<int, Team> edited;  // by its index
};

// The page on which teams are put together.
class LadderTeams : public Component {
  FIELDS(Component, slots, tabOffencePreset, btCopyOffence, panelReset)
  ACTIONS(OnCopyOffence, OnResetEquipment, OnResetPet)
 public:
  TeamGuide guide;
  Ref<UITabBar_Old> tab;  // the screen's

  Team* Guided() { return guide.On(tab->Value<LadderTab>()); }
  Team Shown() { return Guided() ? *Guided() : edits.Of(ShownIndex()); }

  void Started() override {
    tabOffencePreset->onChanged.Set(this, [this] {
      Game().ShowToast(L("Popup_RankHonor_Content_OffencePreset_Select", Offence()));
      Screen()->Redraw();
    });
  }

  void Refresh() {
    const bool isDefense = tab->Value<LadderTab>() == LadderTab::DEFENSE;
    panelReset->SetActive(!Guided());
    tabOffencePreset->node->SetActive(!isDefense && !Guided());
    btCopyOffence->node->SetActive(isDefense);
    slots->Show(Ladder::MyItemsOf(Shown()), this, [this](const std::string& editor) {
      EditTeam(editor, Shown(), {this, [this](const Team& edited) { Keep(edited); }});
    });
  }

 private:
  UIPopup* Screen() { return node->GetInParents<UIPopup>(); }
  int Offence() const { return tabOffencePreset->Selected() + 1; }
  int ShownIndex() const { return tab->Value<LadderTab>() == LadderTab::DEFENSE ? defenseTeam : Offence(); }

  void Keep(const Team& team) {
    if (!Screen()->IsOpen() || !MyPlayer::Get()) return;
    if (!Guided()) return edits.Save(Screen(), ShownIndex(), team);
    *Guided() = team;
    Screen()->Redraw();
  }

  void OnCopyOffence() {
    const int number = Offence();
    Confirm(this, L("Popup_RankHonor_Content_CopyOffence_Confirm", number), [this, number] { Keep(edits.Of(number)); });
  }

  void OnResetEquipment() {
    Team team = Shown();
    team.clear_clothes_item_ids();
    ConfirmReset("Popup_RankHonor_Content_PanelReset_Equipment_Confirm", Padded(team));
  }

  void OnResetPet() {
    Team team = Shown();
    team.set_pet_item_id(0);
    team.set_combat_pet_item_id(0);
    team.set_combat_pet_weapon_item_id(0);
    ConfirmReset("Popup_RankHonor_Content_PanelReset_Pet_Confirm", team);
  }

  void ConfirmReset(const std::string& key, const Team& team) {
    Confirm(this, ShownIndex() == defenseTeam ? L(key + "2") : L(key, ShownIndex()), [this, team] { Keep(team); });
  }

  TeamEdits edits;
  Ref<TeamSlots> slots;
  Ref<UITabBar_Old> tabOffencePreset;
  Ref<AnimatedButton> btCopyOffence;
  Ref<Node> panelReset;
};
REGISTER(LadderTeams)

class Popup_RankHonor : public UIPopup {
  FIELDS(UIPopup, tab, txtSeason, imgTicket, txtTickets, txtTimeLeft, stands, panelMain, txtStreak, btTierInfo, gauge,
         btEvent, toggleAutoMode, btDailyReward, btMatch, panelMatchPrice, txtTimeLeftMatch, panelTeamSettings,
         panelGuide, goGuideCharacterEquipped, goGuideWeaponEquipped, groupHighlighter)
  ACTIONS(OnTierInfo, OnEvent, OnShop, OnRanking, OnDetailInfo, OnAutoMode, OnMatch, OnGuideConfirm)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED, MY_ACHIEVEMENT_UPDATED)
 public:
  using Tab = LadderTab;
  static constexpr int DIALOG_GUIDE_OFFENCE = 12300, DIALOG_GUIDE_OFFENCE_DONE = 12400, DIALOG_GUIDE_DEFENSE = 12400,
                       DIALOG_GUIDE_DEFENSE_DONE = 12500, DIALOG_GUIDE_EXCEPTION = 12600;

  void Started() override {
    panelTeamSettings->tab = tab;
    const Verdict mayEnter = CheckRequirements(*MyPlayer::Get());
    if (!mayEnter) Game().ShowAlert(TextOf(mayEnter));
    if (!mayEnter || !DuelLadder::Season().row) return Hide();
    isGuiding = DuelLadder::Playable() && Ladder::ShowGuide().Any();
    if (isGuiding) tab->SelectSilently(TeamGuide::Tab());
    AskStreak();
    UIPopup::Started();
    tab->onChanged.Set(this, [this] { HandleTabChanged(); });
    if (DuelLadder::Playable()) AfterFrames(this, 1, [this] { Begin(); });  // the screen itself is enough for one frame
  }

  void Refresh() override {
    const bool isBattle = tab->Value<Tab>() == Tab::BATTLE;
    RefreshSeason();
    RefreshTicketCount();
    panelMain->SetActive(isBattle);
    panelTeamSettings->node->SetActive(!isBattle);
    btMatch->node->SetActive(isBattle);
    txtStreak->node->SetActive(isBattle);
    stands->Show(Ladder::MyItemsOf(panelTeamSettings->Shown()));
    isBattle ? RefreshBattle() : panelTeamSettings->Refresh();
    RefreshGuide();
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
    if (Ladder::ShowGuide().Any() && tab->Value<Tab>() != TeamGuide::Tab()) {
      tab->SelectSilently(TeamGuide::Tab());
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

  // --- The guide

  void RefreshGuide() {
    const Team* guided = panelTeamSettings->Guided();
    panelGuide->SetActive(guided);
    if (!guided) return;
    goGuideCharacterEquipped->SetActive(HasAllCharacters(*guided));
    goGuideWeaponEquipped->SetActive(HasAllWeapons(*guided));
  }

  void OnGuideConfirm() {
    const Team* guided = panelTeamSettings->Guided();
    if (IsAsking(this) || !guided) return;
    if (!HasAllCharacters(*guided) || !HasAllWeapons(*guided)) return void(ShowConversation(DIALOG_GUIDE_EXCEPTION));
    const bool isOffence = tab->Value<Tab>() == Tab::OFFENCE;
    panelTeamSettings->guide.Save(this, tab->Value<Tab>(), [this, isOffence] {
      tab->SelectSilently(isOffence ? Tab::DEFENSE : Tab::BATTLE);  // the saved teams may come after the reply
      Redraw();
      if (isOffence) return void(ShowConversation(DIALOG_GUIDE_OFFENCE_DONE));
      ShowConversation(DIALOG_GUIDE_DEFENSE_DONE,
                       {.hidden = {this, [this](const DialogAnswers&) { InitTierChange(); }}});
    });
  }

  Ref<UITabBar_Old> tab;
  Ref<LadderTeams> panelTeamSettings;
  Ref<Label> txtSeason, txtTickets, txtStreak;
  Ref<Image> imgTicket;
  Ref<TextTimeLeft> txtTimeLeft, txtTimeLeftMatch;
  Ref<TeamStands> stands;
  Ref<TierGauge> gauge;
  Ref<CustomToggle> toggleAutoMode;
  Ref<AnimatedButton> btTierInfo, btEvent, btDailyReward, btMatch;
  Ref<Node> panelMain, panelMatchPrice, panelGuide, goGuideCharacterEquipped, goGuideWeaponEquipped, groupHighlighter;

  static inline GamePrefs<bool> tierInfoShown{
      "Popup_RankHonor_TierInfoShown", false, {.autoSave = true, .eachChain = true}};
  bool isGuiding = false;  // a guide was due when it opened
  RoutineHandle counting;
};
REGISTER(Popup_RankHonor)
