#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/ResourceAchievement.h"
#include "game/autoplay/Company.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "net/messages/units.pb.h"
#include "net/records/Parameters.h"
#include "server/edge/EdgeRoom.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "shell/rooms/QuickMove.h"
#include "units/MyPlayerUnit.h"

SAMPLE(Popup_SelectChannel) { OpenLink("Popup_SelectChannel:10000"); }
SAMPLE(Popup_ConqueredInfo) { OpenLink("Popup_ConqueredInfo:2000122"); }
SAMPLE(Popup_JoinWorldDungeon) { OpenLink("Popup_JoinWorldDungeon:2000200"); }

static void OpenTravel() {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/QuickMove");
}

ROAD(Travel) {
  constexpr int snowLine = 2000121;
  Company mina("Mina");
  OpenTravel();
  TakePicture("travel");
  TapOn("Popup_QuickMove/Channels");
  Expect(TextOf("Popup_SelectChannel/Online") == "2/50");
  TakePicture("channels");
  PressBack();
  TapOn("Popup_QuickMove/Difficulty/~Hard");
  TapOn("Details/Claim");
  TakePicture("conquest");
  PressBack();
  TapOn("Popup_QuickMove/Difficulty/~Normal");
  TapOn("Strip/Road~Frost Pass");
  TapOn("SubMaps/~Snow Line");
  TapOn("Details/Monsters/Monster");
  TakePicture("details");
  PressBack();
  TapOn("Popup_QuickMove/QuickPlay");
  ArrivesIn(snowLine);
  TakePicture("pass");

  network::TItem& flag = RecordOf(MyAccount(), ItemIDs::MAP_FLAG);
  FlagMap.Set(flag, reedBank);
  FlagX.Set(flag, 1);
  FlagY.Set(flag, 12);
  OpenTravel();
  TakePicture("flag");
  TapOn("Popup_QuickMove/GoFlag");
  ArrivesIn(reedBank);
  Expect(Distance(MyPlayerUnit::Get()->position, {1, 12}) < 1, "that the player stands at the flag");
}

ROAD(WeakForAField, .as = "beginner") {
  constexpr int snowLine = 2000121;
  for (int conquest : {61001, 61002})
    RestartGoal(MyAccount(), *ResourceAchievement::Get(conquest), GoalState::GOT_REWARD);
  OpenTravel();
  TapOn("Strip/Road~Frost Pass");
  TapOn("Popup_QuickMove/QuickPlay");
  TakePicture("warning");
  TapOn("Popup_Alert/No");
  TapOn("Popup_QuickMove/QuickPlay");
  TapOn("Popup_Alert/Yes");
  ArrivesIn(snowLine);
}

ROAD(FieldBoss) {
  constexpr int snowLine = 2000121, post = 2000123;
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 0, 450, snowLine});
  OpenTravel();
  TapOn("Strip/Road~Frost Pass");
  Sees("SubMaps/~x2");
  TapOn("SubMaps/~Snowed-in Post");
  TakePicture("open-twice");
  TapOn("Popup_QuickMove/QuickPlay");
  ArrivesIn(post);
  WaitForState(RoomState::PLAYING);
  TakePicture("boss", 1.5);
  FightToEnd();
  Sees("Popup_GameResult_Coop/Win");
  TakePicture("beaten", 1.5);
  Expect(GoalProgress(AchievementOf(MyAccount(), post)) == 450, "one way in is used up");
}

ROAD(Locks, .as = "beginner") {
  for (int goal : {61001, 61002, 2000121, 2000122})
    RestartGoal(MyAccount(), *ResourceAchievement::Get(goal), GoalState::GOT_REWARD);
  OpenTravel();
  TapOn("Strip/Road~Frost Pass");
  TakePicture("monsters");
  TapOn("Details/Claim");
  Sees("Popup_ConqueredInfo");
  TakePicture("what-a-conquest-is");
  PressBack();
  TapOn("Difficulty/~Hard");
  TakePicture("god-and-power");
  Expect(IsSwitchedOff("Popup_QuickMove/QuickPlay"));
  OpenLink("Popup_QuickMove:2000212");
  TakePicture("many");
  Expect(IsSwitchedOff("Popup_QuickMove/QuickPlay"));
}

ROAD(Worlds) {
  constexpr int harbour = 12000, caravanRest = 2000200, morningDune = 2000211;
  OpenTravel();
  TapOn("Popup_QuickMove/SecondTown");
  ArrivesIn(harbour);
  TakePicture("harbour");
  OpenTravel();
  TapOn("Popup_QuickMove/Worlds");
  TakePicture("opening", 1);
  Pass(1.5);
  TapOn("Popup_QuickMove_World/World#2");
  TakePicture("worlds");
  TapOn("Popup_QuickMove_World/Join");
  TakePicture("seals");
  const int64_t seals = Owned(worldSeal);
  TapOn("Popup_JoinWorldDungeon/Join");
  ArrivesIn(caravanRest);
  Expect(Owned(worldSeal) == seals - 7, "three seals, and one for each of the four whole days that are left");
  TakePicture("oasis");
  OpenTravel();
  TapOn("SubMaps/~Morning Dune");
  TakePicture("dunes");
  TapOn("Popup_QuickMove/SoloPlay");
  ArrivesIn(morningDune);
}

ROAD(CloudGate) {
  constexpr int cloudGate = 2000300, firstCloud = 2000311, health = 1002;
  RecordOf(MyAccount(), health).set_level(2000);  // to live until it rages
  GoTo(cloudGate);
  TakePicture("out-of-the-dark", 0.2);
  Sees("Popup_Dialog2/~My gate");
  TakePicture("scene");
  for (int line = 0; line < 2; line++) TapOn("Popup_Dialog2/Next");
  WaitForState(RoomState::PLAYING);
  WaitFor("its rage", [] { return MyServerRoom().Monsters().at(0)->record->buffs().buffs_size() > 0; });
  TakePicture("rage", 0.3);
  WinRun();
  ArrivesIn(firstCloud);
}

ROAD(Ferryman) {
  OpenLink("Popup_Dialog2:2000310");
  TapOn("Popup_Dialog2/Next");
  TakePicture("ferryman", 1.5);
  TapOn("Popup_Dialog2/~To the harbour");
  ArrivesIn(12000);
}

ROAD(FocusHunt, .map = reedBank) {
  TakePicture("news");
  TapOn("Panel_FocusHunt");
  TakePicture("off");
  TapOn("Popup_FocusHunt/Enable");
  SkipTime(50);
  Sees("Panel_FocusHunt/On");
  TakePicture("field", 2.5);
  QuickMove::JoinField(MapIDs::LOBBY, "");
  Sees("Popup_Toast/~The focus hunt pauses until you are hunting again.");
  ArrivesIn(MapIDs::LOBBY);
  TakePicture("pauses", 0.5);
  GoTo(reedBank);
  Sees("Panel_FocusHunt/On");
  TakePicture("goes-on", 0.5);
  TapOn("Panel_FocusHunt");
  TakePicture("on");
  TapOn("Popup_FocusHunt/Disable");
  SeesNoMore("Panel_FocusHunt/On");
  Expect(FocusSecondsLeft(RecordOf(MyAccount(), ItemIDs::FOCUS_HUNT_TIME_HISTORY)) < 3550);
}
