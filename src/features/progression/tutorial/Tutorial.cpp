#include "features/progression/tutorial/Tutorial.h"

#include "core/Constants.h"
#include "core/Localization.h"
#include "core/TownMap.h"
#include "data/ResourceMap.h"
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
#include "net/messages/field.pb.h"
#include "net/messages/items.pb.h"
#include "platform/PlatformManager.h"
#include "prefs/GamePrefs.h"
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

REGISTER(Tutorial)

namespace {

using enum TutorialStep;
using FadeType = Popup_Mask::FadeType;

constexpr int ferrymanID = 1006, me = TutorialSpeech::thePlayer;
constexpr Vec2 packPlace{12, -0.5f}, bossPlace{-13, 0.05f}, meetingPlace{5.23f, 3.41f};
constexpr Vec2 landingView{-20, 0}, landingPlace{-18.71f, -1.36f};  // in town

GameManager& Game() { return GameManager::Get(); }
GameContainer& Field() { return *GameContainer::Get(); }
bool IsOnTutorialMap() { return playState.map && playState.map->id == MapIDs::TUTORIAL; }
std::string StepKey() { return Utility::SFormat("CHAIN_{0}_TUTORIAL", selectedChainID.Get()); }

Routine Hold() { return Field().Restrict(onlyLooksOn); }
Routine SetFree() { return Field().Restrict({}); }
Routine LookAt(Vec2 place) { return Field().MoveCamera(place, {.duration = 1.5f, .ease = Ease::InOutSine}); }
Routine LookBack() { return Field().MoveCameraToPlayer({.duration = 1, .ease = Ease::InOutSine}); }

// A wide window would see past the edges of the maps.
float HighestView() {
  constexpr float widest = 27;  // half of it
  const Vec2 screen = TheScreen().size;
  return widest * Ratio(screen.y, screen.x);
}

Routine Zoom(float halfHeight, float seconds) {
  return Field().ZoomCamera(std::min(halfHeight, HighestView()),
                            {.duration = seconds, .waitForCompletion = false, .ease = Ease::InOutCubic});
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

void Reach(int mark, bool verbose = false) {
  if (MyPlayer::Get()) MyPlayer::Get()->ClearAchievement(mark, verbose);
}

// Again and again: the scene ends when it has worked.
Routine Join(int mapID, std::function<void()> asked = {}) {
  constexpr double patience = 5;
  while (const ResourceMap* map = ResourceMap::Get(mapID)) {
    co_await Tutorial::WaitAndSend([map, asked] {
      if (Game().GetPopup<Popup_Alert>()) return;
      QuickMove::JoinRoom(*map);
      if (asked) asked();
    });
    co_await Seconds(patience);
  }
}

}  // namespace

// --- Where it stands

void Tutorial::Created() {
  EventBehaviour::Created();
  instance = this;
  step = LoadTutorial();
  if (step == ENDED) *isEnding = false;  // the arrival went with its scene
}

void Tutorial::Destroyed() {
  playState.movementBlocked = false;
  EventBehaviour::Destroyed();
}

TutorialStep Tutorial::LoadTutorial() { return ParseEnum<Step>(Preferences().GetText(StepKey())).value_or(NONE); }

void Tutorial::SaveTutorial(Step to, bool refresh) {
  step = to;
  Preferences().SetText(StepKey(), std::string(NameOf(to)));
  Preferences().Flush();
  if (refresh) Refresh();
  PlatformManager::LogEvent("TUTORIAL_" + std::string(NameOf(to)));
}

Routine Tutorial::WaitAndSend(std::function<void()> callback) {
  co_await Until{[] { return WorldClient::Get().IsConnected() && EdgeClient::Get().IsConnected(); }};
  callback();
}

void Tutorial::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MAP_LOADED && ResourceMap::Get(MapIDs::TUTORIAL)) {
    Initialize();
    if (step == END_WAIT_LOAD_MAP) SaveTutorial(IsOnTutorialMap() ? END : END_LOADED_MAP);
  } else if (event.type == GameEventType::UNIT_LEFT) {
    const bool isFight = step == INTRO_2_WAIT_KILL_MONSTER || step == INTRO_3_WAIT_KILL_MONSTER;
    if (isFight && !HasEnemies()) SaveTutorial(Step(int(step) + 1));
  }
}

void Tutorial::Initialize() {
  if (step == ENDED && PrepareEndingScene()) return;  // the arrival goes on, whatever loads meanwhile
  Interrupt();
  btSkip->node->SetActive(false);
  if (!MyPlayer::Get()) return;
  if (MyPlayer::Get()->Name().empty()) return void(Run(BeginWithName()));
  if (!IsTutorialEnded() || PrepareEndingScene())
    return step > INTRO_4_DIALOG_PC ? Refresh() : void(Run(BeginOnItsMap()));
  Reach(AchIDs::TUTORIAL_UNLOCK_STATS);
  SaveTutorial(ENDED);
  if (IsOnTutorialMap()) Run(Join(MapIDs::LOBBY));
}

Routine Tutorial::BeginWithName() {
  if (!Game().GetPopup("Popup_SelectCharacter")) Game().ShowPopup("Popup_SelectCharacter");
  co_await Until{
      [] { return !Game().GetPopup("Popup_SelectCharacter") && MyPlayer::Get() && !MyPlayer::Get()->Name().empty(); }};
  LobbyHud::Get()->SetTopUI(false, 1);
  SaveTutorial(INTRO_START);
}

Routine Tutorial::BeginOnItsMap() {
  if (!IsOnTutorialMap()) return Join(MapIDs::TUTORIAL);
  return WaitAndSend([this] {
    Trigger(GameEventTypes::TUTORIAL_KILL_ALL_ENEMY_UNITS);
    if (Node* start = Field().mapRoot->node->Find("Player"))
      Run(Field().MovePlayer(start->GlobalPosition(), 0.2f, Core::Direction::RIGHT));
    LobbyHud::Get()->SetTopUI(false, 1);
    SaveTutorial(INTRO_START);
  });
}

// Ends the steps that run, and takes away what they have put up.
void Tutorial::Interrupt() {
  StopRoutines();
  tutorialMask->HideMask();
  speech->Clear();
  goTitle->SetActive(false);
  CloseStats();
}

void Tutorial::OnSkip() {
  Interrupt();
  SaveTutorial(END);
}

// It stands above the screen that it explains, and gives way to all others.
void Tutorial::LateUpdate() {
  const bool givesWay =
      (Game().IsPopupOpening() && !stats) || Game().GetPopup<Popup_Alert>() || !EdgeClient::Get().IsConnected();
  for (Node* part : {speech->node, tutorialMask->node, btSkip->node->Parent()}) {
    part->touchable = !givesWay;
    part->opacity = !givesWay;
  }
  playState.movementBlocked = speech->IsSpeaking() || tutorialMask->IsShown();
  // The phone may have been turned since the last zoom.
  if (*isEnding || IsOnTutorialMap()) fieldView.halfHeight = std::min(fieldView.halfHeight, HighestView());
}

// --- The steps

void Tutorial::Refresh() {
  if (!GameContainer::Get()) return;  // the line was lost, and the title comes
  btSkip->node->SetActive(step >= INTRO_START && step <= INTRO_4_DIALOG_PC);
  switch (step) {
    case INTRO_START:
      return void(Run(Start()));
    case INTRO_1_LOADED_MAP:
      return void(Run(CallPack()));
    case INTRO_1_DIALOG_PC:
      return void(Run(MeetPack()));
    case INTRO_2_KILLED_MONSTER:
      SaveTutorial(INTRO_2_DIALOG_NPC);
      return Reach(AchIDs::TUTORIAL_UNLOCK_STATS, true);
    case INTRO_2_DIALOG_NPC:
      return void(Run(PraiseVictory()));
    case INTRO_2_GUIDE_STATS:
      return LightGrowth();
    case INTRO_2_GUIDE_STATS_STEP_1:
      return void(Run(BuyWithCoins()));
    case INTRO_2_GUIDE_STATS_STEP_2:
      return void(Run(TurnToPoints()));
    case INTRO_2_GUIDE_STATS_STEP_3:
      return void(Run(BuyWithPoints()));
    case INTRO_3_SPAWN_MONSTER:
      return void(Run(CallBoss()));
    case INTRO_3_NPC_DIALOG_001:
      return void(Run(MeetBoss()));
    case INTRO_3_WEAPON_EQUIP_001:
      return void(Run(MeetFerryman()));
    case INTRO_3_WEAPON_EQUIP_002:
      return void(Run(BorrowWeapons()));
    case INTRO_3_BOSS_BATTLE_READY:
      return void(Run(WakeBoss()));
    case INTRO_3_KILLED_MONSTER:
      return void(Run(HearBoss()));
    case INTRO_4_DIALOG_PC:
      return void(Run(TakeLeave()));
    case END:
      return void(Run(Leave()));
    case END_LOADED_MAP:
      return void(Run(Arrive()));
    default:  // goes on by an event
      return;
  }
}

Routine Tutorial::Start() {
  co_await Field().Mask({.fadeType = FadeType::Out});
  co_await Zoom(5, 0);
  SaveTutorial(IsOnTutorialMap() ? INTRO_1_LOADED_MAP : INTRO_1_WAIT_LOAD_MAP);
  if (step == INTRO_1_WAIT_LOAD_MAP) co_await Join(MapIDs::TUTORIAL);
}

Routine Tutorial::CallPack() {
  After(this, 1.5, [this] { Spawn("Monster", UnitOf(Monster), 5); });
  SaveTutorial(INTRO_1_DIALOG_PC);
  co_return;
}

Routine Tutorial::MeetPack() {
  co_await Hold();
  co_await Zoom(18, 2);
  co_await Seconds(2);
  co_await LookAt(packPlace);
  co_await Say(UnitOf(Monster), "Tutorial_Dialog_001");
  co_await LookBack();
  co_await Zoom(15, 1);
  co_await Say(me, "Tutorial_Dialog_002");
  co_await Say(me, "Tutorial_Dialog_003");
  co_await HideSpeech();
  co_await AdviseByName("Tutorial_Dialog_004");
  co_await SetFree();
  SaveTutorial(INTRO_2_WAIT_KILL_MONSTER);
  co_await Seconds(2);
  co_await Advise("Tutorial_Dialog_005");
}

Routine Tutorial::PraiseVictory() {
  co_await Hold();
  co_await Seconds(1);
  co_await Say(me, "Tutorial_Dialog_006");
  co_await HideSpeech();
  co_await Field().Restrict(
      {.blockUI = true, .blockPlayerMovement = true, .blockPlayerSkill = true});  // the mask takes the taps
  co_await Advise("Tutorial_Dialog_007");
  SaveTutorial(INTRO_2_GUIDE_STATS);
}

void Tutorial::LightGrowth() {
  WaitForTap(TutorialCategory::MAIN_BUTTON_STATS, [this] {
    stats = Game().ShowPopup("Popup_Stats:0");
    stats->blockHide = true;
    SaveTutorial(INTRO_2_GUIDE_STATS_STEP_1);
  });
}

Routine Tutorial::BuyWithCoins() {
  co_await Advise("Tutorial_Dialog_008");
  BuyThrice(TutorialCategory::POPUP_STATS_BUTTON_GOLD, Tutorial_Object::goldStat,
            [this] { SaveTutorial(INTRO_2_GUIDE_STATS_STEP_2); });
}

Routine Tutorial::TurnToPoints() {
  co_await Advise("Tutorial_Dialog_009");
  WaitForTap(TutorialCategory::POPUP_STATS_BUTTON_TAB, [this] {
    if (stats) stats->InitializeUsingToken({"1"});
    SaveTutorial(INTRO_2_GUIDE_STATS_STEP_3);
  });
}

Routine Tutorial::BuyWithPoints() {
  co_await Advise("Tutorial_Dialog_010");
  BuyThrice(TutorialCategory::POPUP_STATS_BUTTON_LEVELUP, Tutorial_Object::levelPointStat, [this] {
    SaveTutorial(INTRO_3_SPAWN_MONSTER);
    Run(HideSpeech());
  });
}

Routine Tutorial::CallBoss() {
  CloseStats();
  co_await Seconds(2);
  Spawn("Boss", UnitOf(Boss));
  SaveTutorial(INTRO_3_NPC_DIALOG_001);
}

Routine Tutorial::MeetBoss() {
  co_await Say(me, "Tutorial_Dialog_011");
  Run(HideSpeech());
  Run(LookAt(bossPlace));
  co_await Field().MovePlayer(meetingPlace, 1.5f, Core::Direction::LEFT);
  co_await Say(UnitOf(Boss), "Tutorial_Dialog_012");
  co_await Say(UnitOf(Boss), "Tutorial_Dialog_013");
  if (MovableUnit* boss = Field().GetUnitByDataID(UnitOf(Boss))) {
    for (auto& body : boss->unitSkin->spines) body->Play(1, "Attack1");
  }
  co_await Seconds(2);
  co_await Field().MoveCameraToPlayer({});
  SaveTutorial(INTRO_3_WEAPON_EQUIP_001);
}

Routine Tutorial::MeetFerryman() {
  Spawn("MissionNPC", ferrymanID);
  co_await Seconds(2);
  co_await Say(ferrymanID, "Tutorial_Dialog_014");
  co_await Field().MovePlayer(meetingPlace, 0, Core::Direction::RIGHT);
  co_await Say(ferrymanID, "Tutorial_Dialog_015");
  co_await Seconds(1);
  SaveTutorial(INTRO_3_WEAPON_EQUIP_002);
}

Routine Tutorial::BorrowWeapons() {
  constexpr size_t mostWeapons = 6;
  for (size_t slot = 0; slot < std::min(weaponIdList.size(), mostWeapons) && Room::Get(); slot++) {
    auto weapon = std::make_shared<network::TItem>();
    weapon->set_data_id(weaponIdList[slot]);
    weapon->set_level(1);
    Room::Get()->SetMyPlayerTempEquipItem(slot, weapon);
  }
  co_await Seconds(0.5);
  co_await AdviseByName("Tutorial_Dialog_016");
  WaitForTap(TutorialCategory::MAIN_GROUP_WEAPON_BUTTONS, [this] {
    SaveTutorial(INTRO_3_BOSS_BATTLE_READY);
    Run(HideSpeech());
  });
}

Routine Tutorial::WakeBoss() {
  co_await Seconds(1);
  PlayMusic("Units/Maps/BGM/bgm_rarorev.mp3");
  Run(LookAt(bossPlace));
  co_await Field().MovePlayer(meetingPlace, 0, Core::Direction::LEFT);
  co_await Say(UnitOf(Boss), "Tutorial_Dialog_017");
  network::UnitTriggered wake;
  wake.set_unit_data_id(UnitOf(Boss));
  wake.set_variable_key("State");
  wake.set_variable_value(1);
  EdgeClient::Get().SendPacket(wake);
  co_await Seconds(5);
  co_await Field().MoveCameraToPlayer({.duration = 1});
  co_await SetFree();
  Run(HideSpeech());
  SaveTutorial(INTRO_3_WAIT_KILL_MONSTER);
}

Routine Tutorial::HearBoss() {
  co_await Say(UnitOf(Boss), "Tutorial_Dialog_018");
  SaveTutorial(INTRO_4_DIALOG_PC);
}

Routine Tutorial::TakeLeave() {
  co_await Hold();
  co_await Seconds(2);
  co_await Field().MovePlayer(meetingPlace, 1.4f, Core::Direction::NONE);
  for (const char* key : {"Tutorial_Dialog_019", "Tutorial_Dialog_020", "Tutorial_Dialog_021"})
    co_await Say(ferrymanID, key);
  if (MovableUnit* ferryman = Field().GetUnitByDataID(ferrymanID)) Field().DestroyUnit(*ferryman);
  co_await HideSpeech();
  co_await Seconds(2);
  co_await Say(me, "Tutorial_Dialog_022");
  co_await Say(me, "Tutorial_Dialog_023");
  co_await Seconds(2);
  co_await Field().Mask({.waitForCompletion = false, .fadeType = FadeType::Out});
  co_await Seconds(1);
  co_await HideSpeech();
  SaveTutorial(END);
}

Routine Tutorial::Leave() {
  *isEnding = true;
  co_await HideSpeech();
  SaveTutorial(END_WAIT_LOAD_MAP);
  co_await Join(MapIDs::LOBBY, [] {
    for (int mark : {AchIDs::TUTORIAL_UNLOCK_STATS, AchIDs::TUTORIAL_ENDED}) Reach(mark);
  });
}

Routine Tutorial::Arrive() {
  co_await Field().Mask({.fadeType = FadeType::Out});
  SaveTutorial(ENDED);
  co_await Field().Mask({.fadeInDuration = 2, .waitForCompletion = false, .fadeType = FadeType::In});
  co_await Hold();
  co_await Zoom(5, 0);
  co_await Zoom(36, 7);
  co_await Seconds(3.5);
  const bool isKorean = PlatformManager::GetSystemLanguage() == SystemLanguage::Korean;
  imgTitleKO->SetActive(isKorean);
  imgTitleEN->SetActive(!isKorean);
  goTitle->SetActive(true);
  FadeTo(goTitle.Get(), 1, 1).From({0, 0}).Then([this] {
    FadeTo(goTitle.Get(), 0, 1.5f).SetDelay(1.5f).Then([this] { goTitle->SetActive(false); });
  });
  co_await Frames(1);
  co_await Seconds(3.5);
  co_await Field().Mask({.fadeOutDuration = 1, .fadeInDuration = 1, .waitForCompletion = false});
  co_await Seconds(1);
  co_await Zoom(14, 0);
  co_await Seconds(1);
  co_await Say(ferrymanID, "Tutorial_Dialog_024");
  co_await Say(ferrymanID, "Tutorial_Dialog_025");
  co_await LookAt(Field().camera->Within(landingView));
  co_await Seconds(1);
  co_await LookBack();
  co_await Field().MovePlayer(landingPlace, 2.5f, Core::Direction::LEFT);
  if (MyPlayerUnit* unit = MyPlayerUnit::Get()) unit->TryInteractMapNavigator("MapNavigator_1037");
  co_await SetFree();
  LobbyHud::Get()->SetTopUI(true, 1);
  co_await Seconds(1);
  *isEnding = false;
}

// --- Their means

Routine Tutorial::Say(int speakerID, std::string key) { return speech->ShowPanelPCChat(std::move(key), speakerID); }
Routine Tutorial::HideSpeech() { return speech->HidePanelChat(); }

Routine Tutorial::Advise(const char* key, std::string opening) {
  return speech->ShowPanelNPCChat(opening + L(key), bool(stats));
}
Routine Tutorial::AdviseByName(const char* key) { return Advise(key, EscapeTags(MyPlayer::Get()->Name()) + "! "); }

void Tutorial::WaitForTap(TutorialCategory target, std::function<void()> tapped) {
  tutorialMask->ShowMask(target, [this, tapped] {
    tutorialMask->HideMask();
    tapped();
  });
}

// A refusal is told, and the lesson goes on.
void Tutorial::BuyThrice(TutorialCategory button, int statID, std::function<void()> done, int bought) {
  constexpr int times = 3;
  WaitForTap(button, [this, button, statID, done, bought] {
    Run(WaitAndSend([statID] { RaiseStat(nullptr, statID, 1); }));
    bought + 1 < times ? BuyThrice(button, statID, done, bought + 1) : done();
  });
}

void Tutorial::CloseStats() {
  if (!stats) return;
  stats->blockHide = false;
  std::exchange(stats, {})->Hide();
}
