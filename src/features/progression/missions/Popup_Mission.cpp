// Where missions are taken, changed, given up and paid.
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "core/ServerMoment.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "features/progression/achievements/AchievementRules.h"
#include "features/progression/missions/MissionRules.h"
#include "features/progression/missions/MissionViews.h"
#include "features/shop/Shop.h"
#include "items/Price.h"
#include "lobby/chores/RecordedScreens.h"
#include "net/messages/progress.pb.h"
#include "rules/Missions.h"
#include "shell/Ask.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/QuickMove.h"
#include "shell/rooms/TargetPopups.h"
#include "ui/lists/UITabBar_Old.h"

// Refresh redraws the whole popup from the selected tab. It clears shownID, lets that tab's
// drawing step fill it in, then sets up the card, pager, buttons and guide from what the step left
// behind. The taps act on the same shownID, so a drawing step that sets it also decides which
// mission is accepted, given up or paid.
class Popup_Mission : public UIPopup {
  FIELDS(UIPopup, tab, guide, dashboard, card, panelEmpty, txtEmpty, panelCooldown, txtTimeLeft, txtResetTime,
         goSelector, txtPage, goNewIcon, goButtons, btChange, btGiveUp, btGo, btJoinMap, btAccept, btComplete)
  ACTIONS(OnPage, OnAchStart, OnAchGetReward, OnAchGiveUp, OnAchReset, OnGo, OnJoinMap)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_ITEM_UPDATED, EDGE_SERVER_LOGINED)
 public:
  void Created() override {
    UIPopup::Created();
    // RefreshLock reads the player without a check, so nothing below may run before there is one.
    if (!MyPlayer::Get()) return;
    RefreshLock();
    // The starting tab is chosen before the listener is added, so this choice cannot reach it and
    // ask for a redraw during setup.
    tab->SelectSilently(VisitStartingTab());
    tab->onChanged.Add(this, [this] { Redraw(); });
    // When either countdown ends, a redraw reads the limits again, so an expired cooldown panel
    // goes away by itself.
    for (TextTimeLeft* time : {txtTimeLeft.Get(), txtResetTime.Get()}) time->SetEndAction(this, [this] { Redraw(); });
  }

  // Also to a page that is locked
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const auto index = Utility::TryParse<int>(Utility::GetSafe(tokens, 0));
    if (!index) return;
    // The daily tab may be locked, so its lock is lifted for the selection. RefreshLock then puts
    // it back for a player of grade 1 or below, while the selected page stays. A token that is not
    // a number leaves the tab as it was.
    tab->SetTabLock(MissionTab::DAILY, false);
    tab->SetSelected(MissionTab(*index));
    if (MyPlayer::Get()) RefreshLock();
  }

  void Hide() override {
    BadgeSource::AskAgain("Mission");  // what was looked at is no longer news
    UIPopup::Hide();
  }

  void HandleEvent(const GameEvent& event) override {
    // The id is set to 0 as it is taken, so a later login to the field does not create the room
    // for the same mission again.
    if (event.type == GameEventType::EDGE_SERVER_LOGINED) JoinMap(std::exchange(joinMapAchID, 0));
  }

  // --- Drawing

  void Refresh() override {
    // These are reset first because the dashboard and the empty lists never set them. A shownID
    // still at 0 further down hides the card, and hasPages still false hides the pager.
    shownID = 0;
    hasPages = false;
    for (Node* part : {panelEmpty.Get(), panelCooldown.Get(), txtResetTime->node}) part->SetActive(false);
    const auto selected = tab->Value<MissionTab>();
    if (selected == MissionTab::DASHBOARD) dashboard->Refresh();
    if (selected == MissionTab::SPECIAL || selected == MissionTab::DAILY)
      RefreshMission(selected == MissionTab::SPECIAL);
    if (selected == MissionTab::PROMOTE) RefreshPromote();
    goSelector->SetActive(hasPages);
    card->node->SetActive(shownID != 0);
    RefreshButtons();
    // This has to follow the drawing of the tab, since GuideState looks at which panels that step
    // switched on.
    guide->Show(int(selected), MissionGradeOf(*MyPlayer::Get()), GuideState());

    RefreshLock();
    for (MissionTab one : {MissionTab::DASHBOARD, MissionTab::SPECIAL, MissionTab::DAILY, MissionTab::PROMOTE})
      tab->GetTab(one)->SetBadges(IsTabMarked(one));
    goNewIcon->SetActive(IsTabMarked(selected));
  }

 private:
  using State = ResourceAchievement::State;
  // The special and the daily tab hold one each, so both keep their page across redraws and tab
  // changes.
  struct Selection {
    int index = 0;
    bool followsMission = true;  // to the one in hand, until the player turns a page
  };

  void RefreshLock() {
    if (MissionGradeOf(*MyPlayer::Get()) > 1) return tab->SetTabLock(MissionTab::DAILY, false);
    tab->SetLocked(this, MissionTab::DAILY, [] { GameManager::Get().ShowToast(L("Popup_Mission_PromoteRequired")); });
  }

  void RefreshMission(bool isSpecial) {
    const MissionList missions = GetMissions(isSpecial);
    const int count = int(missions.size()), inHand = FindMissionInHand(missions);
    if (count == 0) return SetEmpty(L("Popup_Mission_Empty"));
    Selection& selection = isSpecial ? special : daily;
    // A daily mission in hand pins the page and hides the pager. A special one in hand only sets
    // the page until the player turns it.
    const bool isLockedOn = inHand >= 0 && !isSpecial;
    if (isLockedOn || (inHand >= 0 && selection.followsMission)) selection.index = inHand;
    // The list can be shorter than when the page was chosen: with index 3 and only 3 missions
    // left, the first is shown.
    if (selection.index >= count) selection.index = 0;

    const ResourceAchievement& mission = *At(missions, selection.index);
    shownID = mission.id;
    checkedMissions.Add(mission.id);
    card->Show(mission);
    hasPages = count > 1 && !isLockedOn;
    txtPage->SetText(Utility::SFormat("{0}/{1}", selection.index + 1, count));
    if (isSpecial) return;
    // Only the daily tab gets this far. A limit that ends before midnight, say in 2 hours with
    // midnight 5 hours away, takes the first text. One that ends at midnight or later takes the
    // second.
    const ServerMoment limitEnd = GetLimitEnd(ItemIDs::MISSION_DAILY_LIMIT);
    if (limitEnd)
      SetTimeLeft(limitEnd, limitEnd.Left() < NextMidnight().Left() ? "Popup_Mission_Cooltime_F"
                                                                    : "Popup_Mission_DailyCooltime_F");
    txtResetTime->node->SetActive(true);
    txtResetTime->SetTargetTimeAt(NextMidnight());
  }

  void RefreshPromote() {
    const ResourceAchievement* promotion = GetPromotion();
    if (!promotion) return SetEmpty(L("Popup_Mission_Promote_Empty"));
    shownID = promotion->id;
    // A mastery that is still lacking goes to the card, and RefreshButtons hides all buttons for
    // the same reason.
    card->Show(*promotion, LackingMasteryOf(*MyPlayer::Get()));
    if (const ServerMoment limitEnd = GetLimitEnd(ItemIDs::MISSION_PROMOTE_LIMIT))
      SetTimeLeft(limitEnd, "Popup_Mission_Promote_Cooltime_F");
  }

  void RefreshButtons() {
    const ResourceAchievement* mission = ResourceAchievement::Get(shownID);
    const MyPlayer& me = *MyPlayer::Get();
    const bool isPromotion = tab->Value<MissionTab>() == MissionTab::PROMOTE;
    goButtons->SetActive(mission && !(isPromotion && LackingMasteryOf(me)));
    if (!mission) return;
    const bool isReady = me.IsAchievementReady(shownID), isDoing = me.IsAchievementDoing(shownID);
    // Only a daily mission not yet accepted can be exchanged. In other cases this stays null,
    // which also hides the button.
    const ResourceItem* change =
        isReady && tab->Value<MissionTab>() == MissionTab::DAILY ? GetDailyChangeOffer() : nullptr;
    if (change) Utility::ApplyPriceInfo(*change, *btChange->node);
    btChange->node->SetActive(change);
    btAccept->node->SetActive(isReady);
    btComplete->node->SetActive(me.IsAchievementCompleted(shownID));
    btJoinMap->node->SetActive(JoinMapAvailable(shownID));
    btGo->node->SetActive(isDoing && !isPromotion && !mission->targetPopup.empty());
    btGiveUp->node->SetActive(isDoing && !isPromotion && mission->showGiveUp);
  }

  void SetEmpty(std::string_view text) {
    panelEmpty->SetActive(true);
    txtEmpty->SetText(text);
  }

  void SetTimeLeft(ServerMoment until, std::string formatKey) {
    panelCooldown->SetActive(true);
    txtTimeLeft->formatKey = std::move(formatKey);
    txtTimeLeft->SetTargetTimeAt(until);
  }

  // An empty list or a running cooldown outranks the state of the mission shown. The dashboard has
  // no mission and counts as ready.
  int GuideState() const {
    if (panelEmpty->IsActiveSelf() || panelCooldown->IsActiveSelf()) return State::DISABLED;
    return shownID == 0 ? State::READY : MyPlayer::Get()->GetOrCreateAchievementByDataID(shownID)->state();
  }

  // --- Taps

  void OnPage(int step) {
    const bool isSpecial = tab->Value<MissionTab>() == MissionTab::SPECIAL;
    Selection& selection = isSpecial ? special : daily;
    const int count = std::max(int(GetMissions(isSpecial).size()), 1);
    // Adding count keeps a step back from going negative: from index 0 of 4, step -1 gives (0 - 1
    // + 4) % 4 = 3. The minimum of 1 above avoids a division by zero. The false stops
    // RefreshMission from jumping back to the special mission in hand.
    selection = {(selection.index + step + count) % count, false};
    Refresh();
  }

  void OnAchStart() {
    network::StartAchievement request;
    request.set_id(shownID);
    // The id is captured on sending because the player may turn to another mission before the
    // answer comes. The map is not joined here but in HandleEvent, at the next login to the field.
    Ask(this, request, [this, id = shownID](auto&) { joinMapAchID = id; });
  }

  void OnAchGetReward() { ClaimAchievement(this, shownID); }
  void OnAchGiveUp() { ::OnAchGiveUp(this, shownID, true); }

  void OnAchReset() {
    const ResourceItem* offer = GetDailyChangeOffer();
    if (!offer || MyPlayer::Get()->SkipRefreshEdge()) return;
    if (!offer->ContainsTag(Tag::AD_SHOP)) return Buy(this, offer->id);
    // The callback holds only the offer's id and passes no owner, so it does not depend on this
    // popup still being there when the advert ends.
    WatchAdvert([id = offer->id] { Buy(nullptr, id); });
  }

  void OnGo() {
    // Looked up before the popups are hidden, so that nothing of this one is read afterwards.
    const ResourceAchievement* mission = ResourceAchievement::Get(shownID);
    GameManager::Get().HideAllPopups();
    if (mission) ShowTargetPopup(*mission);
  }

  void OnJoinMap() { JoinMap(shownID); }

  // An unknown mission, or one whose map is not found, creates no room.
  static void JoinMap(int achID) {
    const ResourceAchievement* mission = ResourceAchievement::Get(achID);
    if (const ResourceMap* map = mission ? ResourceMap::Get(mission->mapID) : nullptr) QuickMove::CreateRoom(*map);
  }

  Ref<UITabBar_Old> tab;
  Ref<MissionGuide> guide;
  Ref<MissionDashboard> dashboard;
  Ref<MissionCard> card;
  Ref<Node> panelEmpty, panelCooldown, goSelector, goNewIcon, goButtons;
  Ref<Label> txtEmpty, txtPage;
  Ref<TextTimeLeft> txtTimeLeft, txtResetTime;
  Ref<AnimatedButton> btChange, btGiveUp, btGo, btJoinMap, btAccept, btComplete;

  Selection special, daily;
  int shownID = 0;        // the mission that the buttons are about
  bool hasPages = false;  // others beside it
  int joinMapAchID = 0;   // a started one, whose map is joined once the field knows of it
};
REGISTER(Popup_Mission)
