// The way into the realm, and the gauge of its stages.
#include "core/Colors.h"
#include "core/Constants.h"
#include "core/TimeTexts.h"
#include "data/ResourceManager.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Surface.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "modes/LinkedMap.h"
#include "modes/hud/ModeManagerBase.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Rooms.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/MapLocks.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/SceneLoader.h"
#include "world/GameContainer.h"

static bool IsReached(int goalID) { return HasAchieved(*MyPlayer::Get(), goalID); }

// Names the furthest realm and stage the player has conquered. In both loops a later match
// replaces an earlier one, so "furthest" means last in the order of the tables. A player without
// any conquest gets the name of the given realm and the text for none.
static std::string GetTopLevelText(const ResourceMap& realm) {
  const ResourceManager& tables = ResourceManager::Get();
  auto isConquered = [](const ResourceMap* stage) { return IsReached(stage->conquerAchievementID); };
  const ResourceMap *topMain = &realm, *topStage = nullptr;
  for (const ResourceMap* main : tables.GetMapsByTag(Tag::REALM)) {
    const bool counts = main->visible && main->ContainsTag(Tag::MAIN);
    // One conquered stage in its group is enough for a main realm to count.
    if (counts && std::ranges::any_of(tables.GetMapsByGroup(MapRank::Sub, main->group), isConquered)) topMain = main;
  }
  for (const ResourceMap* stage : tables.GetMapsByGroup(MapRank::Sub, topMain->group)) {
    if (stage->visible && isConquered(stage)) topStage = stage;
  }
  return L("Popup_JoinRealm_TopLevel", topMain->name,
           topStage ? std::string(topStage->name) : L("Popup_JoinRealm_TopLevel_None"));
}

// "Popup_JoinRealm:MAP"
class Popup_JoinRealm final : public UIPopup {
  FIELDS(UIPopup, txtMapName, txtMapDesc, txtTopLevel, imgScene, btnJoin)
  ACTIONS(OnClickJoin)
 public:
  // Without a map the pointer stays null and Refresh closes the popup.
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { resRealm = GetLinkedMap(tokens); }

  void Refresh() override {
    if (!resRealm) return Hide();
    txtMapName->SetText(resRealm->name);
    txtMapDesc->SetText(resRealm->desc);
    txtTopLevel->SetText(GetTopLevelText(*resRealm));
    imgScene->SetPicture(resRealm->spriteBar.Get());
    std::string reasons;
    const bool isLocked = Utility::CheckLock(*resRealm, reasons);
    // A locked realm turns the button off and hands it the reasons that CheckLock has filled in.
    btnJoin->GetInteractor().Update(!isLocked, reasons).Apply();
  }

 private:
  void OnClickJoin() { QuickMove::JoinRoom(*resRealm, {.isForce = true}); }

  Ref<Label> txtMapName, txtMapDesc, txtTopLevel;
  Ref<Image> imgScene;
  Ref<AnimatedButton> btnJoin;
  const ResourceMap* resRealm = nullptr;
};
REGISTER(Popup_JoinRealm)

class ModeManagerRealm final : public ModeManagerBase {
  FIELDS(ModeManagerBase, sliderGauge, txtLevel, txtLeftTime, objDeactivated, objNormal, objBoss, panelResult)
  ACTIONS(OnInfo, OnState)
 public:
  void Refresh() override {
    if (modeState == ModeState::BOSS) return RefreshTimer();
    // The gauge has two meanings: the remaining time while the boss is there, and otherwise the
    // score. A score of 30 with 120 required fills a quarter, and it is empty while no score is
    // gathered.
    sliderGauge->Set(Fills() ? Ratio(float(TRoom().mode_variables().score()), float(resMap->requiredScore.Get(1))) : 0);
  }

  void HandleEvent(const GameEvent& event) override {
    ModeManagerBase::HandleEvent(event);
    if (IsShown() && RedrawsOn(event.type)) FollowState();
  }
  void Update() override {
    ModeManagerBase::Update();
    // The countdown moves with the clock and not with events, so it is redrawn in every update.
    if (IsShown() && modeState == ModeState::BOSS) RefreshTimer();
  }

 private:
  enum class ModeState { ACTIVATED, BOSS, DEACTIVATED, MAX };

  bool IsActiveByResMap(const ResourceMap& map) override { return map.mode == RoomMode::REALM; }
  void Initialize() override {
    txtLevel->SetText(resMap->name);
    btExit->node->SetActive(false);  // one leaves by travelling
    FollowState();
  }
  // Both are needed: a score that is switched on still doesn't fill outside the playing state.
  static bool Fills() { return TRoom().mode_variables().score_enabled() && State() == RoomState::PLAYING; }

  void FollowState() {
    using enum ModeState;
    // The boss timer is tested first and wins over the score. With a timer until 100, the clock at
    // 70 means BOSS; past 100 the score decides between the other two.
    ChangeState(TRoom().timer_until_at() >= edgeClock.ServerTime() ? BOSS : Fills() ? ACTIVATED : DEACTIVATED);
  }

  void ChangeState(ModeState to) {
    using enum ModeState;
    const ModeState from = std::exchange(modeState, to);
    // Events often arrive without a change of state. Returning here keeps them from repeating the
    // toasts and from resetting the alarm of the timer.
    if (from == to) return;
    objDeactivated->SetActive(to == DEACTIVATED);
    objNormal->SetActive(to == ACTIVATED);
    objBoss->SetActive(to == BOSS);
    txtLeftTime->node->Parent()->SetActive(to == BOSS);
    sliderGauge->node->Find<Surface>("Level")->SetLook(to == BOSS ? "enemy" : "mana");
    // Undoes what OnHandleUrgent has set, or the next boss would start tilted and with a red
    // timer.
    if (from == BOSS) {
      animBoss.Stop();
      objBoss->SetRotation(0);
      txtLeftTime->color = Color();
    }
    GameManager& game = GameManager::Get();
    // Just these three changes are announced. The first state after opening and the end of a boss
    // bring no toast.
    if (from == ACTIVATED && to == DEACTIVATED) game.ShowToast(L("ModeManagerRealm_GaugeDeactivated"));
    if (from == ACTIVATED && to == BOSS) game.ShowToast(L("ModeManagerRealm_BossAppearance"));
    if (from == DEACTIVATED && to == ACTIVATED) game.ShowToast(L("ModeManagerRealm_GaugeActivated"));
  }

  void RefreshTimer() {
    const double left = std::max(TRoom().timer_until_at() - edgeClock.ServerTime(), 0.0);
    // Rounded up, so 12.2 seconds read as 13 and 0 appears only when the time is up. The clamp
    // above keeps an expired timer from going negative until an event changes the state.
    txtLeftTime->SetText(Utility::BeautyTime3(Saturate<int>(std::ceil(left))));
    sliderGauge->Jump(Ratio(float(left), TRoom().timer()));
  }

  void OnHandleUrgent() override {
    // Stopped first, so that a repeated call doesn't leave an earlier swing running beside the new
    // one.
    animBoss.Stop();
    animBoss = TurnTo(objBoss.Get(), 15, 0.15f).BackAndForth();
    txtLeftTime->color = NamedColor("red");
  }

  void OnHandleTimeOut() override { ShowResult(false); }
  void OnRoomStateEnded(Room&) override { ShowResult(true); }

  // The later banner takes the place of the earlier one, with its timer.
  void ShowResult(bool isSuccess) {
    panelResult->SetActive(true);
    // Both are set each time, because the other result may still be on show.
    panelResult->Find("Successed")->SetActive(isSuccess);
    panelResult->Find("Failed")->SetActive(!isSuccess);
    Node& shown = *panelResult->Find(isSuccess ? "Successed" : "Failed");
    shown.Find<Label>("Text_Title")
        ->SetText(isSuccess ? L("ModeManagerRealm_Result_Success", resMap->name)
                            : L("ModeManagerRealm_Result_Fail", resMap->name));
    ScaleTo(&shown, 1, 0.25f).From({0.7f, 0.7f}).SetEase(Ease::InBack);
    PlayFX(isSuccess ? "result_win" : "result_lose");
    // An earlier countdown would otherwise hide this newer banner too soon, and after a success
    // could still move the player on.
    banner.Stop();
    // The field runs it, since a screen may hide this display meanwhile.
    banner = GameContainer::Get()->Run(EndResult(isSuccess ? int(resMap->nextMapID) : 0));
  }

  // Hides the banner after three seconds and moves on to the next map if there is one. A failure
  // passes 0, so that the player stays.
  Routine EndResult(int nextMapID) {
    co_await Seconds(3);
    panelResult->SetActive(false);
    if (SceneLoader::Get().IsLoading()) co_return;  // the player has just left, after a friend perhaps
    if (const ResourceMap* next = ResourceMap::Get(nextMapID)) QuickMove::JoinRoom(*next);
  }

  void OnInfo() { Popup_ItemTooltip::Show(L("ModeManagerRealm"), L("ModeManagerRealm_Desc")); }

  void OnState() {
    if (!IsShown()) return;
    // Only switching on can be refused: one reached goal from the map's list is enough. A score
    // that is already on may still be switched off.
    if (!TRoom().mode_variables().score_enabled() &&
        std::ranges::any_of(resMap->disableScoreAchievementIDs, IsReached)) {
      return GameManager::Get().ShowToast(L("ModeManagerRealm_CanNotActivate_CompleteMap"));
    }
    // Nothing changes here on the display. The request goes to the server, and FollowState picks
    // up the new room state with a later event.
    network::GameEventTriggered trigger;
    trigger.set_type(GameEventTypes::REALM_TOGGLE_SCORE);
    EdgeClient::Get().SendPacket(trigger);
  }

  Ref<Bar> sliderGauge;
  Ref<Label> txtLevel, txtLeftTime;
  Ref<Node> objDeactivated, objNormal, objBoss, panelResult;

  // MAX is no real state. It makes the first ChangeState differ from whatever it is given, so the
  // elements are set up once without a toast.
  ModeState modeState = ModeState::MAX;
  Tween animBoss;
  RoutineHandle banner;
};
REGISTER(ModeManagerRealm)
