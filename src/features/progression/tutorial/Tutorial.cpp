// The first play of a new character, as numbered steps: a pack of monsters, the stats, a boss with borrowed weapons,
// and the arrival in town. The device keeps the step, the server only that it is over; before the ending, each load of
// the map begins anew. The scene ends with every change of the map, and so does whatever runs here.
#include "core/Constants.h"
#include "core/Localization.h"
#include "core/TownMap.h"
#include "data/ResourceUnit.h"
#include "engine/stage/Stage.h"
#include "engine/storage/PreferenceStore.h"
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
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/QuickMove.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

ENUM(TutorialStep, NONE, INTRO_START, INTRO_1_WAIT_LOAD_MAP, INTRO_1_LOADED_MAP, INTRO_1_DIALOG_PC,
     INTRO_2_WAIT_KILL_MONSTER, INTRO_2_KILLED_MONSTER, INTRO_2_DIALOG_NPC, INTRO_2_GUIDE_STATS,
     INTRO_2_GUIDE_STATS_STEP_1, INTRO_2_GUIDE_STATS_STEP_2, INTRO_2_GUIDE_STATS_STEP_3, INTRO_3_SPAWN_MONSTER,
     INTRO_3_NPC_DIALOG_001, INTRO_3_WEAPON_EQUIP_001, INTRO_3_WEAPON_EQUIP_002, INTRO_3_BOSS_BATTLE_READY,
     INTRO_3_WAIT_KILL_MONSTER, INTRO_3_KILLED_MONSTER, INTRO_4_DIALOG_PC, END, END_WAIT_LOAD_MAP, END_LOADED_MAP,
     ENDED)

class Tutorial : public EventBehaviour {
  FIELDS(EventBehaviour, monsterID, bossID, weaponIdList, speech, tutorialMask, btSkip, goTitle)
  ACTIONS(OnSkip, Test)
 public:
  void HandleEvent(const GameEvent& event) override;
  void Created() override { step = LoadTutorial(); }
  void LateUpdate() override;
  void Destroyed() override { playState.movementBlocked = false; }

 private:
  using Step = TutorialStep;
  using enum TutorialStep;

  void Initialize();
  Routine WaitForName();
  Routine Restart();
  void Interrupt();
  void OnSkip();
  void Test();  // from the first step, for trying it out
  void SaveTutorial(Step next);
  static Step LoadTutorial();
  Routine Play(Step played);

  // The steps
  Routine Begin();
  Routine MeetPack();
  Routine WaitForKills();
  Routine ThinkOfGrowing();
  Routine OpenStats();
  Routine BuyStat(TutorialCategory button, int statID);
  Routine MeetBoss();
  Routine MeetFerryman();
  Routine BorrowWeapons();
  Routine WakeBoss();
  Routine TakeLeave();
  Routine GoToTown();
  Routine Arrive();

  // What they are made of
  Routine Say(int speakerID, std::string key) { return speech->ShowPanelPCChat(std::move(key), speakerID); }
  void Advise(const char* key, bool byName = false);
  Routine WaitForTap(TutorialCategory target);
  Routine Walk(Vec2 place, float seconds, LookDirection lookAtEnd);
  Routine Join(int mapID);
  void CloseStats();

  int monsterID = 0, bossID = 0;
  std::vector<int> weaponIdList;  // lent for the fight with the boss
  Ref<TutorialSpeech> speech;
  Ref<Tutorial_Mask> tutorialMask;
  Ref<Button> btSkip;
  Ref<Node> goTitle;

  Step step = NONE;
  Ref<UIPopup> stats;
  bool hasBegun = false;  // in this scene
  bool hasEnemyLeft = false;
};
REGISTER(Tutorial)

namespace {

constexpr int tutorialMapID = 5001, ferrymanID = 1006, me = TutorialSpeech::thePlayer;
constexpr Vec2 packPlace{12, -0.5f}, bossPlace{-13, 0.05f}, meetingPlace{5.23f, 3.41f};
constexpr Vec2 landingView{-20, 0}, landingPlace{-18.71f, -1.36f};  // in town

GameManager& Game() { return GameManager::Get(); }
GameContainer& Field() { return *GameContainer::Get(); }
bool IsOnTutorialMap() { return playState.map && playState.map->id == tutorialMapID; }
std::string StepKey() { return Utility::SFormat("CHAIN_{0}_TUTORIAL", selectedChainID.Get()); }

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

void ReportEnd() {
  for (int id : {AchIDs::TUTORIAL_UNLOCK_STATS, AchIDs::TUTORIAL_ENDED}) MyPlayer::Get()->ClearAchievement(id);
}

Routine WaitForServers() {
  co_await Until{[] { return WorldClient::Get().IsConnected() && EdgeClient::Get().IsConnected(); }};
}

}  // namespace

// --- Where it stands

void Tutorial::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::UNIT_LEFT) hasEnemyLeft |= event.args[1].Number() != ferrymanID;
  if (event.type == GameEventType::MAP_LOADED && MyPlayer::Get() && ResourceMap::Get(tutorialMapID)) Initialize();
}

void Tutorial::Initialize() {
  Interrupt();
  const bool wasEnding = std::exchange(playState.tutorialEnding, false);
  if (MyPlayer::Get()->Name().empty()) return void(Run(WaitForName()));
  if (step < END && !IsTutorialEnded()) return void(Run(Restart()));
  ReportEnd();  // again, until the server has it
  if (step != ENDED && (wasEnding || !IsTutorialEnded())) return SaveTutorial(IsOnTutorialMap() ? END : END_LOADED_MAP);
  if (step != ENDED) SaveTutorial(ENDED);
  if (IsOnTutorialMap()) Run(Join(townMapID));
}

// The lobby asks for it.
Routine Tutorial::WaitForName() {
  co_await Until{[] { return MyPlayer::Get() && !MyPlayer::Get()->Name().empty(); }};
  if (!IsTutorialEnded()) co_await Restart();
}

Routine Tutorial::Restart() {
  co_await WaitForServers();
  LobbyHud::Get()->SetTopUI(false, 1);
  if (IsOnTutorialMap()) {
    Trigger(GameEventTypes::TUTORIAL_KILL_ALL_ENEMY_UNITS);
    if (Node* start = Field().mapRoot->node->Find("Player"))
      Run(Walk(start->GlobalPosition(), 0.2f, LookDirection::RIGHT));
  }
  SaveTutorial(INTRO_START);
}

// Ends the step that runs, and takes away what it has put up.
void Tutorial::Interrupt() {
  StopRoutines();
  if (!std::exchange(hasBegun, false)) return;
  tutorialMask->HideMask();
  speech->HidePanelChat();
  goTitle->SetActive(false);
  CloseStats();
  LobbyHud::Get()->SetTopUI(true, 0);
  Run(SetFree());
}

void Tutorial::OnSkip() {
  Interrupt();
  SaveTutorial(END);
}

void Tutorial::Test() {
  Interrupt();
  Run(Restart());
}

void Tutorial::SaveTutorial(Step next) {
  step = next;
  hasBegun |= next != ENDED;
  Preferences().SetText(StepKey(), std::string(NameOf(next)));
  Preferences().Flush();
  btSkip->node->SetActive(next >= INTRO_START && next < END);
  Run(Play(next));
  PlatformManager::LogEvent("TUTORIAL_" + std::string(NameOf(next)));
}

TutorialStep Tutorial::LoadTutorial() { return ParseEnum<Step>(Preferences().GetText(StepKey())).value_or(NONE); }

// It stands above all screens, but gives way to what the game has to say or to ask.
void Tutorial::LateUpdate() {
  if (!hasBegun) return;
  const bool givesWay = Game().GetPopup<Popup_Alert>() || !EdgeClient::Get().IsConnected();
  node->touchable = !givesWay;
  node->opacity = !givesWay;
  playState.movementBlocked = speech->IsSpeaking() || tutorialMask->IsShown();
}

// --- The script. Each step leads to the next, unless it waits for a map.

Routine Tutorial::Play(Step played) {
  using enum TutorialCategory;
  switch (played) {
    case INTRO_START:
      co_await Begin();
      co_return SaveTutorial(IsOnTutorialMap() ? INTRO_1_LOADED_MAP : INTRO_1_WAIT_LOAD_MAP);
    case INTRO_1_WAIT_LOAD_MAP:
      co_await Join(tutorialMapID);
      co_return;
    case INTRO_1_LOADED_MAP:
      After(this, 1.5, [this] { Spawn("Monster", monsterID, 5); });
      break;
    case INTRO_1_DIALOG_PC:
      co_await MeetPack();
      break;
    case INTRO_2_WAIT_KILL_MONSTER:
    case INTRO_3_WAIT_KILL_MONSTER:
      co_await WaitForKills();
      break;
    case INTRO_2_KILLED_MONSTER:
      MyPlayer::Get()->ClearAchievement(AchIDs::TUTORIAL_UNLOCK_STATS, true);
      break;
    case INTRO_2_DIALOG_NPC:
      co_await ThinkOfGrowing();
      break;
    case INTRO_2_GUIDE_STATS:
      co_await OpenStats();
      break;
    case INTRO_2_GUIDE_STATS_STEP_1:
      Advise("Tutorial_Dialog_008");
      co_await BuyStat(POPUP_STATS_BUTTON_GOLD, Tutorial_Object::goldStat);
      break;
    case INTRO_2_GUIDE_STATS_STEP_2:
      Advise("Tutorial_Dialog_009");
      co_await WaitForTap(POPUP_STATS_BUTTON_TAB);
      stats->InitializeUsingToken({"1"});
      break;
    case INTRO_2_GUIDE_STATS_STEP_3:
      Advise("Tutorial_Dialog_010");
      co_await BuyStat(POPUP_STATS_BUTTON_LEVELUP, Tutorial_Object::levelPointStat);
      speech->HidePanelChat();
      break;
    case INTRO_3_SPAWN_MONSTER:
      CloseStats();
      co_await Hold();
      co_await Seconds(2);
      Spawn("Boss", bossID);
      break;
    case INTRO_3_NPC_DIALOG_001:
      co_await MeetBoss();
      break;
    case INTRO_3_WEAPON_EQUIP_001:
      co_await MeetFerryman();
      break;
    case INTRO_3_WEAPON_EQUIP_002:
      co_await BorrowWeapons();
      break;
    case INTRO_3_BOSS_BATTLE_READY:
      co_await WakeBoss();
      break;
    case INTRO_3_KILLED_MONSTER:
      co_await Hold();
      co_await Say(bossID, "Tutorial_Dialog_018");
      break;
    case INTRO_4_DIALOG_PC:
      co_await TakeLeave();
      break;
    case END:
      co_await GoToTown();
      co_return;
    case END_LOADED_MAP:
      co_await Arrive();
      co_return;
    default:
      co_return;
  }
  SaveTutorial(Step(int(played) + 1));
}

Routine Tutorial::Begin() {
  constexpr float near = 5;
  co_await Zoom(near, 0);
  Run(Field().Mask(0, IsOnTutorialMap() ? 1 : 3, false));
  co_await Hold();
}

Routine Tutorial::MeetPack() {
  co_await Zoom(18, 2);
  co_await Seconds(2);
  co_await LookAt(packPlace);
  co_await Say(monsterID, "Tutorial_Dialog_001");
  co_await LookAtPlayer();
  co_await Zoom(15, 1);
  co_await Say(me, "Tutorial_Dialog_002");
  co_await Say(me, "Tutorial_Dialog_003");
  Advise("Tutorial_Dialog_004", true);
  co_await SetFree();
  After(this, 4, [this] {
    if (step == INTRO_2_WAIT_KILL_MONSTER) Advise("Tutorial_Dialog_005");
  });
}

// The last one may have fallen before the step began.
Routine Tutorial::WaitForKills() {
  co_await Until{[this] { return hasEnemyLeft && !HasEnemies(); }};
  hasEnemyLeft = false;
  speech->HidePanelChat();
  Game().HideCancelablePopups();
}

Routine Tutorial::ThinkOfGrowing() {
  co_await Hold();
  co_await Seconds(1);
  co_await Say(me, "Tutorial_Dialog_006");
  co_await Field().Restrict(false, false, true, true);  // the mask takes the taps
  Advise("Tutorial_Dialog_007");
}

Routine Tutorial::OpenStats() {
  co_await WaitForTap(TutorialCategory::MAIN_BUTTON_STATS);
  stats = Game().ShowPopup("Popup_Stats:0");
  stats->blockHide = true;
}

// A refusal is told, and the lesson goes on.
Routine Tutorial::BuyStat(TutorialCategory button, int statID) {
  constexpr int times = 3;
  for (int bought = 0; bought < times; bought++) {
    co_await WaitForTap(button);
    RaiseStat(nullptr, statID, 0, 1);  // each tap counts
  }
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

Routine Tutorial::MeetFerryman() {
  Spawn("MissionNPC", ferrymanID);
  co_await Seconds(2);
  co_await Say(ferrymanID, "Tutorial_Dialog_014");
  co_await Walk(meetingPlace, 0, LookDirection::RIGHT);
  co_await Say(ferrymanID, "Tutorial_Dialog_015");
  co_await Seconds(1);
}

Routine Tutorial::BorrowWeapons() {
  constexpr size_t mostWeapons = 6;
  for (size_t slot = 0; slot < std::min(weaponIdList.size(), mostWeapons) && Room::Get(); slot++) {
    auto weapon = std::make_shared<network::TItem>();
    weapon->set_data_id(weaponIdList[slot]);
    weapon->set_level(1);
    Room::Get()->SetMyPlayerTempEquipItem(slot, weapon);
  }
  Game().PlayFX("getReward");
  co_await Seconds(0.5);
  co_await Field().Restrict(false, false, true, true);
  Advise("Tutorial_Dialog_016", true);
  co_await WaitForTap(TutorialCategory::MAIN_GROUP_WEAPON_BUTTONS);
  speech->HidePanelChat();
  co_await Hold();
}

Routine Tutorial::WakeBoss() {
  co_await Seconds(1);
  Game().PlayMusic("bgm_rarorev");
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

Routine Tutorial::GoToTown() {
  playState.tutorialEnding = true;
  SaveTutorial(END_WAIT_LOAD_MAP);
  co_await WaitForServers();
  ReportEnd();
  co_await Join(townMapID);
}

Routine Tutorial::Arrive() {
  playState.tutorialEnding = true;
  SaveTutorial(ENDED);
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
  co_await Zoom(Game().CameraFOV(), 2.5f);
  co_await Walk(landingPlace, 2.5f, LookDirection::LEFT);
  co_await SetFree();
  if (MyPlayerUnit* unit = MyPlayerUnit::Get()) unit->TryInteractMapNavigator("MapNavigator_1037");
  LobbyHud::Get()->SetTopUI(true, 1);
  co_await Seconds(1);
  playState.tutorialEnding = hasBegun = false;
}

// --- Its means

void Tutorial::Advise(const char* key, bool byName) {
  speech->ShowPanelNPCChat((byName ? EscapeTags(MyPlayer::Get()->Name()) + "! " : "") + L(key), bool(stats));
}

Routine Tutorial::WaitForTap(TutorialCategory target) {
  tutorialMask->ShowMask(target, [this] { tutorialMask->HideMask(); });
  co_await Until{[this] { return !tutorialMask->IsShown(); }};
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
