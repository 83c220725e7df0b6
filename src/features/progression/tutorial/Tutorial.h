#pragma once
// The first play of a new character: a pack of monsters, what coins and points buy, a boss with borrowed weapons, and
// the arrival in town. It is a chain of steps, of which the device keeps the latest for each chain of servers. Until
// the ending each arrival on the tutorial's map begins it anew.
#include "core/Collections.h"
#include "core/EventBehaviour.h"
#include "engine/controls/Button.h"
#include "engine/frame/Routine.h"
#include "features/progression/tutorial/TutorialSpeech.h"
#include "features/progression/tutorial/Tutorial_Mask.h"
#include "features/progression/tutorial/Tutorial_Object.h"
#include "shell/scenes/AccountWatch.h"

class UIPopup;

ENUM(TutorialStep, NONE, INTRO_START, INTRO_1_WAIT_LOAD_MAP, INTRO_1_LOADED_MAP, INTRO_1_DIALOG_PC,
     INTRO_2_WAIT_KILL_MONSTER, INTRO_2_KILLED_MONSTER, INTRO_2_DIALOG_NPC, INTRO_2_GUIDE_STATS,
     INTRO_2_GUIDE_STATS_STEP_1, INTRO_2_GUIDE_STATS_STEP_2, INTRO_2_GUIDE_STATS_STEP_3, INTRO_3_SPAWN_MONSTER,
     INTRO_3_NPC_DIALOG_001, INTRO_3_WEAPON_EQUIP_001, INTRO_3_WEAPON_EQUIP_002, INTRO_3_BOSS_BATTLE_READY,
     INTRO_3_WAIT_KILL_MONSTER, INTRO_3_KILLED_MONSTER, INTRO_4_DIALOG_PC, END, END_WAIT_LOAD_MAP, END_LOADED_MAP,
     ENDED)

class Tutorial : public EventBehaviour {
  FIELDS(EventBehaviour, monsterList, weaponIdList, speech, tutorialMask, btSkip, goTitle, imgTitleKO, imgTitleEN)
  ACTIONS(OnSkip)
 public:
  using Step = TutorialStep;
  enum MonsterType { Monster, Boss };

  static Tutorial* Get() { return instance.Get(); }       // null outside of the lobby scene
  static bool PrepareEndingScene() { return *isEnding; }  // from the end of the lesson to that of the arrival

  Ref<TutorialSpeech> speech;

  void Initialize();  // on the map that has loaded
  void Refresh() override;
  void SaveTutorial(Step to, bool refresh = true);
  static Step LoadTutorial();
  static Routine WaitAndSend(std::function<void()> callback);  // once both servers can hear it
  void Test() { SaveTutorial(Step::INTRO_START); }             // for trying it out

  void HandleEvent(const GameEvent& event) override;
  void LateUpdate() override;
  void Created() override;
  void Destroyed() override;

 private:
  void Interrupt();
  void OnSkip();
  Routine BeginWithName();
  Routine BeginOnItsMap();

  // The steps
  Routine Start();
  Routine CallPack();
  Routine MeetPack();
  Routine PraiseVictory();
  void LightGrowth();
  Routine BuyWithCoins();
  Routine TurnToPoints();
  Routine BuyWithPoints();
  Routine CallBoss();
  Routine MeetBoss();
  Routine MeetFerryman();
  Routine BorrowWeapons();
  Routine WakeBoss();
  Routine HearBoss();
  Routine TakeLeave();
  Routine Leave();
  Routine Arrive();

  // What they are made of
  Routine Say(int speakerID, std::string key);
  Routine HideSpeech();
  Routine Advise(const char* key, std::string opening = {});
  Routine AdviseByName(const char* key);
  void WaitForTap(TutorialCategory target, std::function<void()> tapped);
  void BuyThrice(TutorialCategory button, int statID, std::function<void()> done, int bought = 0);
  void CloseStats();
  int UnitOf(MonsterType type) const { return Utility::GetSafe(monsterList, type); }

  static inline Ref<Tutorial> instance;
  static inline OfAccount<bool> isEnding;

  std::vector<int> monsterList;   // units, by MonsterType
  std::vector<int> weaponIdList;  // lent for the fight with the boss
  Ref<Tutorial_Mask> tutorialMask;
  Ref<Button> btSkip;
  Ref<Node> goTitle, imgTitleKO, imgTitleEN;  // one of these is on it

  Step step = Step::NONE;
  Ref<UIPopup> stats;  // open for the lesson
};
