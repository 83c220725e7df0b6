// The first play of a new character: a pack of monsters, what coins and points buy, a boss with borrowed weapons, and
// the arrival in town. The account knows which of these scenes are over: whoever loses the line or closes the game goes
// on with the next one. The scene of the game ends with every change of the map, and so does whatever runs here.
#include "core/Constants.h"
#include "core/Localization.h"
#include "core/TownMap.h"
#include "data/ResourceUnit.h"
#include "engine/stage/Stage.h"
#include "engine/text/Markup.h"
#include "features/progression/stats/StatRules.h"
#include "features/progression/tutorial/TutorialSpeech.h"
#include "features/progression/tutorial/Tutorial_Mask.h"
#include "lobby/display/LobbyHud.h"
#include "net/AchIDs.h"
#include "net/Client.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "platform/PlatformManager.h"
#include "prefs/GameSettings.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

class Tutorial : public EventBehaviour {
  FIELDS(EventBehaviour, monsterID, bossID, weaponIdList, speech, tutorialMask, btSkip, goTitle)
  ACTIONS(OnSkip)
 public:
  void HandleEvent(const GameEvent& event) override;
  void LateUpdate() override;
  void Destroyed() override { playState.movementBlocked = false; }

 private:
  void Interrupt();
  void OnSkip();
  Routine Skip();

  Routine Play();
  Routine PlayOnItsMap();
  Routine DefeatPack();
  Routine Grow();
  Routine DefeatBoss();
  Routine TakeLeave();
  Routine Arrive();

  // What the scenes are made of
  Routine Say(int speakerID, std::string key) { return speech->ShowPanelPCChat(std::move(key), speakerID); }
  void Advise(const char* key, bool byName = false);
  Routine WaitForTap(TutorialCategory target);
  Routine BuyStat(TutorialCategory button, int statID, int times, const char* advice);
  Routine MeetBoss();
  Routine BorrowWeapons();
  Routine WakeBoss();
  Routine WaitForKills();
  Routine Walk(Vec2 place, float seconds, LookDirection lookAtEnd);
  Routine Join(int mapID);
  void CloseStats();

  bool wasTapped = false;  // what was lit last
  int monsterID = 0, bossID = 0;
  std::vector<int> weaponIdList;  // lent for the fight with the boss
  Ref<TutorialSpeech> speech;
  Ref<Tutorial_Mask> tutorialMask;
  Ref<Button> btSkip;
  Ref<Node> goTitle;

  Ref<UIPopup> stats;
  bool isPlaying = false, maySkip = false;
};
REGISTER(Tutorial)

namespace {

// The boss is beaten or all of it skipped: what is left is the arrival.
constexpr int wayIsFree = 3000130;

constexpr int ferrymanID = 1006, me = TutorialSpeech::thePlayer;
constexpr Vec2 packPlace{12, -0.5f}, bossPlace{-13, 0.05f}, meetingPlace{5.23f, 3.41f};
constexpr Vec2 landingView{-20, 0}, landingPlace{-18.71f, -1.36f};  // in town

GameManager& Game() { return GameManager::Get(); }
GameContainer& Field() { return *GameContainer::Get(); }
bool IsOnTutorialMap() { return playState.map && playState.map->id == tutorialMapID; }
void Tell(const char* step) { PlatformManager::LogEvent(std::string("TUTORIAL_") + step); }

Routine Hold() { return Field().Restrict(true, true, true, true); }
Routine SetFree() { return Field().Restrict(false, false, false, false); }
Routine LookAt(Vec2 place, bool waits = true) { return Field().MoveCamera(place, 1.5f, false, waits, Ease::InOutSine); }
Routine LookAtPlayer() { return Field().MoveCameraToPlayer(1, true, Ease::InOutSine); }
// A wide window would see past the edges of the maps.
Routine Zoom(float halfHeight, float seconds) {
  constexpr float widest = 27;  // half of it
  const Vec2 screen = TheScreen().size;
  return Field().ZoomCamera(std::min(halfHeight, widest * Ratio(screen.y, screen.x)), seconds, false, Ease::InOutCubic);
}

void Trigger(int type, const char* spawner = "", int unitID = 0, int count = 0) {
  network::GameEventTriggered event;
  event.set_type(type);
  if (count > 0) {
    event.set_spawner(spawner);
    event.set_unit_data_id(unitID);
    event.set_cnt(count);
  }
  EdgeClient::Get().SendPacket(event);
}

void Spawn(const char* spawner, int unitID, int count = 1) {
  Trigger(GameEventTypes::TUTORIAL_SPAWN_UNITS, spawner, unitID, count);
}

bool HasEnemies() {
  for (const MovableUnit* unit : Field().Units()) {
    if (unit->resUnit->ContainsTag(Tag::ENEMY)) return true;
  }
  return false;
}

Routine WaitForServers() {
  co_await Until{[] { return WorldClient::Get().IsConnected() && EdgeClient::Get().IsConnected(); }};
}

bool HasReached(int mark) { return MyPlayer::Get() && MyPlayer::Get()->IsAchievementCompletedOrGotReward(mark); }

// Until the account has it, so that nobody who comes back sees a scene again.
Routine Reach(int mark) {
  constexpr double patience = 4;
  while (!HasReached(mark)) {
    co_await WaitForServers();
    if (MyPlayer::Get()) MyPlayer::Get()->ClearAchievement(mark, true);
    co_await Until{[=, until = Time().real + patience] { return HasReached(mark) || Time().real > until; }};
  }
}

// Of the three levels that the lesson asks for, those that are not bought yet and can be paid.
int LevelsToBuy(int statID) {
  constexpr int taught = 4;
  const ResourceItem* stat = ResourceItem::Get(statID);
  if (!stat) return 0;
  const int64_t goods = MyPlayer::Get()->GetItemCount(CurrencyOfFamily(stat->group));
  StatBatch batch;
  batch.Add(*stat, StoredLevel(*stat), -1, goods);
  return batch.price > goods ? 0 : std::clamp(taught - StoredLevel(*stat), 0, batch.count);
}

}  // namespace

// --- Where it stands

void Tutorial::HandleEvent(const GameEvent& event) {
  if (event.type != GameEventType::MAP_LOADED || !ResourceMap::Get(tutorialMapID)) return;
  Interrupt();
  Run(Play());
}

// Ends the scene that runs, and takes away what it has put up.
void Tutorial::Interrupt() {
  StopRoutines();
  maySkip = false;
  if (!std::exchange(isPlaying, false)) return;
  tutorialMask->HideMask();
  speech->HidePanelChat();
  goTitle->SetActive(false);
  CloseStats();
  LobbyHud::Get()->SetTopUI(true, 0);
  Run(SetFree());
}

void Tutorial::OnSkip() {
  Interrupt();
  Run(Skip());
}

Routine Tutorial::Skip() {
  isPlaying = true;
  co_await Hold();
  for (int mark : {AchIDs::TUTORIAL_UNLOCK_STATS, wayIsFree}) co_await Reach(mark);
  co_await Join(townMapID);
}

// It stands above the screen that it explains, and gives way to all others.
void Tutorial::LateUpdate() {
  const bool isCovered = Game().IsPopupOpening();
  btSkip->node->SetActive(maySkip && !isCovered);
  if (!isPlaying) return;
  const bool givesWay = (isCovered && !stats) || Game().GetPopup<Popup_Alert>() || !EdgeClient::Get().IsConnected();
  node->touchable = !givesWay;
  node->opacity = !givesWay;
  playState.movementBlocked = speech->IsSpeaking() || tutorialMask->IsShown();
}

// --- The script

Routine Tutorial::Play() {
  if (MyPlayer::Get()->Name().empty()) Game().ShowPopup("Popup_SelectCharacter");
  co_await Until{[] { return MyPlayer::Get() && !MyPlayer::Get()->Name().empty(); }};
  if (IsTutorialEnded() && !IsOnTutorialMap()) co_return;
  co_await WaitForServers();
  isPlaying = true;
  LobbyHud::Get()->SetTopUI(false, 1);
  const bool isWayFree = IsTutorialEnded() || HasReached(wayIsFree);
  if (isWayFree && !IsOnTutorialMap()) {
    co_await Arrive();
    co_return;
  }
  constexpr float near = 5;
  co_await Zoom(near, 0);
  Run(Field().Mask(0, IsOnTutorialMap() ? 1 : 3, false));
  co_await Hold();
  if (IsOnTutorialMap() && !isWayFree) co_await PlayOnItsMap();
  co_await Join(IsOnTutorialMap() ? townMapID : tutorialMapID);
}

Routine Tutorial::PlayOnItsMap() {
  Tell("INTRO_START");
  maySkip = true;
  Trigger(GameEventTypes::TUTORIAL_KILL_ALL_ENEMY_UNITS);
  if (Node* start = Field().mapRoot->node->Find("Player"))
    co_await Walk(start->GlobalPosition(), 0.2f, LookDirection::RIGHT);
  co_await Zoom(18, 2);
  co_await Seconds(2);
  if (!HasReached(AchIDs::TUTORIAL_UNLOCK_STATS)) co_await DefeatPack();
  co_await Zoom(15, 1);
  co_await Grow();
  co_await DefeatBoss();
  co_await TakeLeave();
}

Routine Tutorial::DefeatPack() {
  Tell("INTRO_1_DIALOG_PC");
  Spawn("Monster", monsterID, 5);
  co_await Until{HasEnemies};
  co_await LookAt(packPlace);
  co_await Say(monsterID, "Tutorial_Dialog_001");
  co_await LookAtPlayer();
  co_await Zoom(15, 1);
  co_await Say(me, "Tutorial_Dialog_002");
  co_await Say(me, "Tutorial_Dialog_003");
  Tell("INTRO_2_WAIT_KILL_MONSTER");
  Advise("Tutorial_Dialog_004", true);
  co_await SetFree();
  RoutineHandle hint = After(this, 4, [this] { Advise("Tutorial_Dialog_005"); });
  co_await WaitForKills();
  hint.Stop();
  speech->HidePanelChat();
  co_await Reach(AchIDs::TUTORIAL_UNLOCK_STATS);
  co_await Seconds(1);
  co_await Say(me, "Tutorial_Dialog_006");
}

// Only what is still to be done: who comes back may have spent all of it.
Routine Tutorial::Grow() {
  using enum TutorialCategory;
  const int forCoins = LevelsToBuy(Tutorial_Object::goldStat), forPoints = LevelsToBuy(Tutorial_Object::levelPointStat);
  if (forCoins + forPoints == 0) co_return;
  Tell("INTRO_2_GUIDE_STATS");
  co_await Field().Restrict(false, false, true, true);  // the mask takes the taps
  Advise("Tutorial_Dialog_007");
  co_await WaitForTap(MAIN_BUTTON_STATS);
  stats = Game().ShowPopup("Popup_Stats:0");
  stats->blockHide = true;
  if (forCoins > 0) {
    Tell("INTRO_2_GUIDE_STATS_STEP_1");
    co_await BuyStat(POPUP_STATS_BUTTON_GOLD, Tutorial_Object::goldStat, forCoins, "Tutorial_Dialog_008");
  }
  if (forPoints > 0) {
    Tell("INTRO_2_GUIDE_STATS_STEP_2");
    Advise("Tutorial_Dialog_009");
    co_await WaitForTap(POPUP_STATS_BUTTON_TAB);
    stats->InitializeUsingToken({"1"});
    Tell("INTRO_2_GUIDE_STATS_STEP_3");
    co_await BuyStat(POPUP_STATS_BUTTON_LEVELUP, Tutorial_Object::levelPointStat, forPoints, "Tutorial_Dialog_010");
  }
  speech->HidePanelChat();
  CloseStats();
}

Routine Tutorial::DefeatBoss() {
  Tell("INTRO_3_SPAWN_MONSTER");
  co_await Hold();
  co_await Seconds(2);
  Spawn("Boss", bossID);
  co_await Until{HasEnemies};
  co_await MeetBoss();
  co_await BorrowWeapons();
  co_await WakeBoss();
  Tell("INTRO_3_WAIT_KILL_MONSTER");
  co_await WaitForKills();
  Tell("INTRO_3_KILLED_MONSTER");
  co_await Reach(wayIsFree);
  co_await Say(bossID, "Tutorial_Dialog_018");
}

Routine Tutorial::MeetBoss() {
  co_await Say(me, "Tutorial_Dialog_011");
  Run(LookAt(bossPlace));
  co_await Walk(meetingPlace, 1.5f, LookDirection::LEFT);
  co_await Say(bossID, "Tutorial_Dialog_012");
  co_await Say(bossID, "Tutorial_Dialog_013");
  if (MovableUnit* boss = Field().GetUnitByDataID(bossID)) {
    for (auto& body : boss->unitSkin->spines) body->Play(1, "attack1");
    Field().camera->Shake2(0.4f, 0.5f);
  }
  co_await Seconds(2);
  co_await LookAtPlayer();
}

Routine Tutorial::BorrowWeapons() {
  constexpr size_t mostWeapons = 6;
  Spawn("MissionNPC", ferrymanID);
  co_await Seconds(2);
  co_await Say(ferrymanID, "Tutorial_Dialog_014");
  co_await Walk(meetingPlace, 0, LookDirection::RIGHT);
  co_await Say(ferrymanID, "Tutorial_Dialog_015");
  co_await Seconds(1);
  for (size_t slot = 0; slot < std::min(weaponIdList.size(), mostWeapons) && Room::Get(); slot++) {
    auto weapon = std::make_shared<network::TItem>();
    weapon->set_data_id(weaponIdList[slot]);
    weapon->set_level(1);
    Room::Get()->SetMyPlayerTempEquipItem(slot, weapon);
  }
  PlayFX("getReward");
  co_await Seconds(0.5);
  co_await Field().Restrict(false, false, true, true);
  Advise("Tutorial_Dialog_016", true);
  co_await WaitForTap(TutorialCategory::MAIN_GROUP_WEAPON_BUTTONS);
  speech->HidePanelChat();
  co_await Hold();
}

Routine Tutorial::WakeBoss() {
  co_await Seconds(1);
  PlayMusic("bgm_rarorev");
  co_await LookAt(bossPlace, false);
  co_await Walk(meetingPlace, 0, LookDirection::LEFT);
  co_await Say(bossID, "Tutorial_Dialog_017");
  network::UnitTriggered wake;
  wake.set_unit_data_id(bossID);
  wake.set_variable_key("State");
  wake.set_variable_value(1);
  EdgeClient::Get().SendPacket(wake);
  if (MovableUnit* boss = Field().GetUnitByDataID(bossID)) Field().camera->target = boss->node;
  co_await Seconds(5);
  co_await LookAtPlayer();
  co_await SetFree();
}

Routine Tutorial::TakeLeave() {
  co_await Seconds(2);
  co_await Walk(meetingPlace, 1.4f, LookDirection::RIGHT);
  for (const char* key : {"Tutorial_Dialog_019", "Tutorial_Dialog_020", "Tutorial_Dialog_021"})
    co_await Say(ferrymanID, key);
  if (MovableUnit* ferryman = Field().GetUnitByDataID(ferrymanID)) Field().DestroyUnit(*ferryman);
  co_await Seconds(2);
  co_await Say(me, "Tutorial_Dialog_022");
  co_await Say(me, "Tutorial_Dialog_023");
  co_await Seconds(2);
  co_await Field().Mask(1, 6, false);
  co_await Seconds(1);
}

Routine Tutorial::Arrive() {
  Tell("END");
  co_await Field().Mask(0, 2, false);
  co_await Zoom(5, 0);
  co_await Zoom(36, 7);
  co_await Hold();
  co_await Seconds(3.5);
  goTitle->SetActive(true);
  co_await FadeTo(goTitle.Get(), 1, 1).From({0, 0});
  FadeTo(goTitle.Get(), 0, 1.5f).SetDelay(1.5f).Then([this] { goTitle->SetActive(false); });
  co_await Seconds(2.5);
  co_await Field().Mask(1, 1, false);
  co_await Seconds(1);
  co_await Zoom(14, 0);
  co_await Seconds(1);
  co_await Say(ferrymanID, "Tutorial_Dialog_024");
  co_await Say(ferrymanID, "Tutorial_Dialog_025");
  co_await LookAt(landingView);
  co_await Seconds(1);
  co_await LookAtPlayer();
  co_await Zoom(gameSettings.CameraFOV(), 2.5f);
  co_await Walk(landingPlace, 2.5f, LookDirection::LEFT);
  co_await SetFree();
  LobbyHud::Get()->SetTopUI(true, 1);
  if (MyPlayerUnit* unit = MyPlayerUnit::Get()) unit->TryInteractMapNavigator("MapNavigator_1037");
  co_await Reach(AchIDs::TUTORIAL_ENDED);
  Tell("ENDED");
  isPlaying = false;
}

// --- Its means

void Tutorial::Advise(const char* key, bool byName) {
  speech->ShowPanelNPCChat((byName ? EscapeTags(MyPlayer::Get()->Name()) + "! " : "") + L(key), bool(stats));
}

// What does not show after a while is passed over.
Routine Tutorial::WaitForTap(TutorialCategory target) {
  constexpr double patience = 10;
  tutorialMask->ShowMask(target, [this] { tutorialMask->HideMask(); });
  for (double seen = Time().real; tutorialMask->IsShown() && Time().real < seen + patience; co_await Frames(1)) {
    if (Tutorial_Object::Find(target)) seen = Time().real;
  }
  wasTapped = !tutorialMask->IsShown();
  tutorialMask->HideMask();
}

// A refusal is told, and the lesson goes on.
Routine Tutorial::BuyStat(TutorialCategory button, int statID, int times, const char* advice) {
  for (int bought = 0; bought < times; bought++) {
    const std::string words = L(advice, bought, times);
    bought == 0 ? speech->ShowPanelNPCChat(words, true) : speech->UpdatePanelChat(words);
    co_await WaitForTap(button);
    if (wasTapped) RaiseStat(nullptr, statID, 1);  // each tap counts
  }
}

Routine Tutorial::WaitForKills() {
  co_await Until{[] { return !HasEnemies(); }};
  Game().HideCancelablePopups();
  co_await Hold();
}

Routine Tutorial::Walk(Vec2 place, float seconds, LookDirection lookAtEnd) {
  co_await Field().MovePlayer(place, seconds, lookAtEnd);
  Field().myPlayerMovementBlocked = true;
}

// Again and again: the scene ends when it has worked.
Routine Tutorial::Join(int mapID) {
  constexpr double patience = 5;
  while (const ResourceMap* map = ResourceMap::Get(mapID)) {
    co_await WaitForServers();
    if (!Game().GetPopup<Popup_Alert>()) QuickMove::JoinRoom(*map);
    co_await Seconds(patience);
  }
}

void Tutorial::CloseStats() {
  if (!stats) return;
  stats->blockHide = false;
  std::exchange(stats, {})->Hide();
}
