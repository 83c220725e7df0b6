// The kinds of room beyond raids and the tower: each from its join screen to its end.
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "server/Accounts.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "world/GameContainer.h"
#include "world/Room.h"

constexpr int town = 10000, caravanRest = 2000200, morningDune = 2000211, altarRaid = 2100700;
constexpr int chaosShard = 2100001, warCry = 2100011, realmPoints = -45;

constexpr int trials = 0, timed = 3;  // tabs of the list of rooms

// By its place in the list, so that the roads can be played in any language
static void OpenRoom(int tab, int place) {
  OpenLink("Popup_DungeonMove:" + std::to_string(tab));
  TapOn("Popup_DungeonMove/Table/Cell#" + std::to_string(place));
}

static const network::TRoomModeVariables& Variables() { return Room::Get()->TRoom().mode_variables(); }

static void FightUntil(const std::string& what, const std::function<bool()>& condition) {
  WaitForState(RoomState::PLAYING);
  if (!GameContainer::Get()->goAutoModeIndicator->IsActiveSelf()) GameContainer::Get()->ToggleAutoMode();
  WaitFor(what, condition, 120);
}

SAMPLE(Popup_JoinConquest) { OpenLink("Popup_JoinConquest:2100200"); }
SAMPLE(Popup_JoinRealm) { OpenLink("Popup_JoinRealm:2100500"); }
SAMPLE(Popup_JoinTimeLimitedRoom) { OpenLink("Popup_JoinTimeLimitedRoom:2100600"); }
SAMPLE(Popup_JoinTimeLimitedRoom2) { OpenLink("Popup_JoinTimeLimitedRoom2:2100610"); }
SAMPLE(Popup_JoinTimeLimitedRoom3) { OpenLink("Popup_JoinTimeLimitedRoom3:2100620"); }
SAMPLE(Popup_JoinYearOneBossRoom) { OpenLink("Popup_JoinYearOneBossRoom:2100800"); }
SAMPLE(Popup_Fallen) { OpenLink("Popup_Fallen:2100700"); }
SAMPLE(Popup_GameResult_Chaos) {
  GoTo(2100101);
  TapOn("ModeManagerChaos/Play");
  LoseRun();
  Sees("Popup_GameResult_Chaos/Lose");
}
SAMPLE(Popup_GameResult_Conquest) {
  GoTo(2100201);
  LoseRun();
  Sees("Popup_GameResult_Conquest/Lose");
}

ROAD(Abyss, .as = "veteran") {
  const int64_t shards = Owned(chaosShard);
  OpenRoom(trials, 1);
  TakePicture("abyss-join");
  TapOn("Popup_JoinAbyssOfChaos/Play");
  ArrivesIn(2100101);
  TakePicture("abyss-waiting");
  TapOn("ModeManagerChaos/Play");
  FightUntil("the second stage", [] { return Variables().level() > 1; });
  TakePicture("abyss-play", 0.1);
  FightToEnd();
  Pass(5);
  Sees("Popup_GameResult_Chaos/BossKill");
  TakePicture("abyss-result", 1.5);
  Expect(Owned(chaosShard) == shards - 10, "the shards are spent");
  Expect(!GameContainer::Get()->myPlayerMovementBlocked, "the player may move again");
  TapOn("Popup_GameResult_Chaos/Town");
  ArrivesIn(town);
  Sees("Popup_JoinAbyssOfChaos");
}

ROAD(RankedConquest, .as = "veteran") {
  OpenRoom(trials, 2);
  TakePicture("conquest-list");
  TapOn("Popup_ConquestList/Skill");
  const std::string skill = "Popup_Conquest_Skills/Skill~" + std::string(ResourceItem::Get(warCry)->name);
  TapOn(skill);
  TapOn(skill);
  TakePicture("conquest-skills");
  PressBack();
  TapOn("Popup_ConquestList/Emblem#1");
  TakePicture("conquest-join");
  TapOn("Popup_JoinConquest/Play");
  FightUntil("the second wave", [] { return Room::Get()->TRoom().wave() > 1; });
  Expect(Owned(warCry) == 0, "the skill is used");
  TakePicture("conquest-play", 0.1);
  FightToEnd();
  TakePicture("conquest-result", 1.5);
  TapOn("Popup_GameResult_Conquest/Town");
  ArrivesIn(town);
  Sees("Popup_ConquestList/Points/~50");
}

ROAD(RealmStage, .as = "veteran") {
  TrainFarBeyond();
  RestartGoal(MyAccount(), *ResourceAchievement::Get(2100511));
  const int64_t points = Owned(realmPoints);
  OpenLink("Popup_JoinRealm:2100500");
  TakePicture("realm-join");
  TapOn("Popup_JoinRealm/Join");
  ArrivesIn(2100500);
  TakePicture("realm-gate");
  GoTo(2100511);
  WaitForState(RoomState::PLAYING);
  TapOn("ModeManagerRealm/State");
  Sees("ModeManagerRealm/Deactivated");
  TapOn("ModeManagerRealm/State");
  FightUntil("the boss", [] { return Room::Get()->TRoom().timer() > 0; });
  TakePicture("realm-boss", 1.5);
  FightToEnd();
  TakePicture("realm-result", 1.5);
  ArrivesIn(2100512);
  Expect(Owned(realmPoints) > points, "the boss gave realm points");
}

ROAD(TimedDungeons, .as = "veteran") {
  const int64_t shards = Owned(chaosShard);
  OpenRoom(timed, 1);
  TapOn("Popup_JoinTimeLimitedRoom/Extend");
  TapOn("Popup_Alert/YesBuy");
  Sees("Popup_JoinTimeLimitedRoom/~10");
  TakePicture("timed-join");
  TapOn("Popup_JoinTimeLimitedRoom/Play");
  ArrivesIn(2100601);
  FightUntil("the boss", [] { return Room::Get()->TRoom().timer() > 0; });
  TakePicture("timed-play", 0.1);
  FightUntil("its rewards", [&] { return Owned(chaosShard) > shards; });
  SkipTime(600);
  ArrivesIn(town);

  OpenRoom(timed, 3);
  TakePicture("stair-join");
  TapOn("Popup_JoinTimeLimitedRoom3/Play");
  ArrivesIn(2100621);
  FightUntil("the second wave", [] { return Variables().level() > 1 && Variables().score() > 2; });
  TakePicture("stair-play", 0.1);
}

ROAD(MirrorWorld, .as = "veteran") {
  OpenRoom(timed, 4);
  TakePicture("mirror-join");
  TapOn("Popup_JoinTimeLimitedRoom2/Play");
  ArrivesIn(2100631);
  FightUntil("a crack", [] { return Variables().score() >= 6; });
  TakePicture("mirror-cracked", 0.2);
  FightUntil("the real world", [] { return Variables().stage() == 3; });
  TakePicture("mirror-real", 1.5);
}

ROAD(FallenAltar, .as = "veteran") {
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2000013, 640, morningDune});
  CounterPeriod.Set(RecordOf(MyAccount(), ItemIDs::WORLD_UNLOCK_0 + 1), NumberOf(Period::WEEK));
  GoTo(caravanRest);
  TapOn("Panel_Fallen/Content");
  Sees("Popup_Fallen/~640");
  TakePicture("altar-screen");
  PressBack();
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2000013, 360, morningDune});
  Pass(32);
  TakePicture("altar-open");
  GoTo(altarRaid);
  FightUntil("a hit", [] { return Variables().score() > 0; });
  TakePicture("altar-raid", 0.1);
  FightToEnd();
  Sees("Popup_GameResult_Fallen/First");
  TakePicture("altar-result", 1.5);
  TapOn("Popup_GameResult_Fallen/Town");
  ArrivesIn(town);
}

ROAD(OldYear, .as = "veteran") {
  OpenRoom(trials, 3);
  TakePicture("old-year-join");
  TapOn("Popup_JoinYearOneBossRoom/Play");
  ArrivesIn(2100800);
  FightToEnd();
  TakePicture("old-year-result", 2);
  TapOn("Popup_GameResult_Coop/Town");
  ArrivesIn(town);
  OpenRoom(trials, 3);
  TapOn("Popup_JoinYearOneBossRoom/Grade");
  Sees("Popup_GotItems_Simple/~" + L("Popup_JoinYearOneBossRoom_Rewards_Grade", 1));
}

ROAD(TrainingGround, .as = "veteran") {
  OpenRoom(trials, 4);
  ArrivesIn(2100900);
  TapOn("ModeManagerGym/Immortal");
  TapOn("ModeManagerGym/Summon");
  TapOn("Popup_MonsterSpawner/~Reed Bank");
  TapOn("Popup_MonsterSpawner/Mobs/Icon#1");
  TapOn("Popup_MonsterSpawner/Spawn");
  TakePicture("gym-spawner");
  PressBack();
  Pass(2);
  TakePicture("gym");
  const int64_t coins = Owned(ItemIDs::COIN);
  FightUntil("it has come back", [] { return Variables().kill() >= 2; });
  Expect(Owned(ItemIDs::COIN) == coins, "training pays nothing");
}
