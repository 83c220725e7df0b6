#include "core/RoomMode.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceMap.h"
#include "game/autoplay/Company.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "server/model/Goals.h"
#include "shell/player/PlayState.h"

SAMPLE(Popup_JoinRaidGodRoom) { OpenLink("Popup_JoinRaidGodRoom:2001010"); }
SAMPLE(Popup_JoinFireGodRoom) { OpenLink("Popup_JoinFireGodRoom:2001010"); }
SAMPLE(Popup_JoinWaterGodRoom) { OpenLink("Popup_JoinWaterGodRoom:2001020"); }
SAMPLE(Popup_JoinWindGodRoom) { OpenLink("Popup_JoinWindGodRoom:2001030"); }
SAMPLE(Popup_JoinThunderGodRoom) { OpenLink("Popup_JoinThunderGodRoom:2001040"); }
SAMPLE(Popup_JoinSandGodRoom) { OpenLink("Popup_JoinSandGodRoom:2001050"); }
SAMPLE(Popup_JoinKitsuneGodRoom) { OpenLink("Popup_JoinKitsuneGodRoom:2001060"); }
SAMPLE(Popup_JoinWrathGodRoom) { OpenLink("Popup_JoinWrathGodRoom:2001070"); }
SAMPLE(Popup_Raid_BuyTicket) {
  Give(raidTicket, -Owned(raidTicket));  // or one has enough
  OpenLink("Popup_Raid_BuyTicket:160003");
}
SAMPLE(Popup_RaidSkip) { OpenLink("Popup_RaidSkip:2001041"); }
SAMPLE(Popup_JoinYearOneBossRoom_Rewards) { OpenLink("Popup_JoinYearOneBossRoom_Rewards:3:2000121"); }
SAMPLE(Popup_ModeRewardInfo) { OpenLink("Popup_ModeRewardInfo:4"); }
SAMPLE(Popup_GameResult_Coop) {
  GoTo(kilnLord);
  WinRun();
  Sees("Popup_GameResult_Coop/Win");
}
SAMPLE(Popup_JoinMoonlightTower) { OpenLink("Popup_JoinMoonlightTower:60000"); }
SAMPLE(Popup_JoinMoonlightTower_Chest) { OpenLink("Popup_JoinMoonlightTower_Chest:60000"); }
SAMPLE(Popup_JoinMoonlightTower_PlayWarring) {
  OpenLink("Popup_JoinMoonlightTower:60000");
  TapOn("Popup_JoinMoonlightTower/Play");
}

static void OpenRooms(const std::string& kind) {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Dungeons");
  TapOn("Popup_DungeonMove/Kinds/~" + kind);
}

// It calls out its waves, has a way out, and pays who stays.
ROAD(RoomOfMasks, .as = "beginner+midway") {
  constexpr int roomOfMasks = 30001, pass = 160001;
  OpenRooms("Trials");
  TapOn("Popup_DungeonMove/Cell~Room of Masks");
  TakePicture("join");
  TapOn("Popup_JoinRaidGodRoom/Play");
  ArrivesIn(roomOfMasks);
  Sees("WaveBanner/Stroke");
  TakePicture("wave", 1);
  TapOn("Hud/Exit");
  TapOn("Popup_Alert/Yes");
  ArrivesIn(MapIDs::LOBBY);
  Give(pass, 1);
  OpenLink("Popup_JoinRaidGodRoom:30001");
  TapOn("Popup_JoinRaidGodRoom/Play");
  ArrivesIn(roomOfMasks);
  FightToEnd();
  ArrivesIn(MapIDs::LOBBY);
  Sees("Popup_GotItems_Simple");
  TakePicture("won", 0.5);
}

ROAD(Raid) {
  Give(partyTicket, -Owned(partyTicket));
  OpenRooms("Raid");
  TakePicture("rooms");
  TapOn("Popup_DungeonMove/Cell~Storm Drummer");
  TakePicture("join");
  TapOn("Popup_JoinThunderGodRoom/Play");
  TapOn("Popup_Raid_BuyTicket/More");
  TakePicture("tickets");
  TapOn("Popup_Raid_BuyTicket/OK");
  Expect(Owned(partyTicket) == 2);
  TapOn("Popup_JoinThunderGodRoom/Play");
  ArrivesIn(stormDrummer);

  Company mina("Mina", "veteran");
  mina.GoTo(stormDrummer);
  Pass(1);
  TakePicture("waiting");
  TapOn("Panel_ModeManagerCommon/StartGame");
  WaitForState(RoomState::PLAYING);
  Pass(1.5);
  TakePicture("boss", 0.1);
  FightToEnd();
  Sees("Popup_GameResult_Coop/Win");
  TakePicture("won", 1.5);
  Expect(Owned(partyTicket) == 1);

  TapOn("Popup_GameResult_Coop/Again");
  TapOn("Panel_ModeManagerCommon/StartGame");
  WaitForState(RoomState::PLAYING);
  SkipTime(120);
  Sees("Popup_GameResult_Coop/Lose");
  TakePicture("lost", 1.5);
  TapOn("Popup_GameResult_Coop/Town");
  ArrivesIn(MapIDs::LOBBY);
  Sees("Popup_JoinThunderGodRoom");
}

ROAD(Gods) {
  OpenRooms("Raid");
  for (int group = 2001010; group <= 2001070; group += 10) {
    const std::string cell = "Cell~" + std::string(ResourceMap::Get(group)->name);
    TapOn("Popup_DungeonMove/" + cell);
    TakePicture("god");
    PressBack();
  }
  OpenLink("Popup_JoinRaidGodRoom:2001010");
  TakePicture("any");
}

ROAD(RaidSkip) {
  OpenRooms("Raid");
  TapOn("Popup_DungeonMove/Cell~Ridge Runner");
  TapOn("Popup_JoinWindGodRoom/Play");
  ArrivesIn(ridgeRunner);
  WaitForState(RoomState::PLAYING);
  TakePicture("wave");
  FightToEnd();
  TakePicture("waves-won", 1.5);
  TapOn("Popup_GameResult_Coop/Town");
  ArrivesIn(MapIDs::LOBBY);
  OpenLink("Popup_JoinWindGodRoom:2001030");
  TapOn("Popup_JoinWindGodRoom/Skip");
  TapOn("Popup_RaidSkip/More");
  TakePicture("skip");
  const int64_t tickets = Owned(raidTicket), seals = Owned(worldSeal);
  TapOn("Popup_RaidSkip/Play");
  TakePicture("skipped", 1.5);
  Expect(Owned(raidTicket) == tickets - 2 && Owned(worldSeal) > seals);
}

ROAD(Tower) {
  OpenRooms("Tower");
  TapOn("Popup_DungeonMove/Cell~Moonlight Tower");
  TakePicture("tower");
  TapOn("Popup_JoinMoonlightTower/Play");
  TakePicture("question");
  TapOn("Popup_JoinMoonlightTower_PlayWarring/Yes");
  ArrivesIn(moonTower);
  WaitForState(RoomState::PLAYING);
  TakePicture("floor");
  FightToEnd();
  TakePicture("cleared", 2.5);
  TapOn("Popup_GameResult_Coop/Town");
  Sees("Popup_JoinMoonlightTower/~Floor 5");
  TapOn("Popup_JoinMoonlightTower/Chest");
  TapOn("Popup_JoinMoonlightTower_Chest/More");
  TakePicture("chests");
  const int64_t keys = Owned(moonKey);
  TapOn("Popup_JoinMoonlightTower_Chest/Open");
  TakePicture("opened", 3);
  Expect(Owned(moonKey) == keys - 2);
  CloseScreens();
  OpenLink("Popup_JoinMoonlightTower:60000");
  TapOn("Popup_JoinMoonlightTower/Premium");
  TakePicture("pass");
  TapOn("Popup_DailyRewardsPackage_Promotion/Buy");
  TapOn("Desktop_Store/Yes");
  WaitFor("the pass", [] { return Owned(moonPass) > 0; });
  CloseScreens();
  OpenLink("Popup_JoinMoonlightTower:60000");
  TakePicture("more-keys", 1);
}

ROAD(ServersStopInARaid) {
  const int64_t tickets = Owned(raidTicket);
  GoTo(kilnLord);
  WaitForState(RoomState::PLAYING);
  Expect(Owned(raidTicket) == tickets - 1);
  Session::Get().StartServers();
  Sees("~The servers have stopped");
  TakePicture("told");
  Expect(Owned(raidTicket) == tickets);
}

ROAD(MissionRoom) {
  constexpr int storeYard = 2000400;
  for (int id : {storeYard, storeYard + 1, storeYard + 2}) RestartGoal(MyAccount(), *ResourceAchievement::Get(id));
  GoTo(storeYard);
  WaitForState(RoomState::PLAYING);
  TakePicture("yard");
  FightToEnd();
  Sees("Popup_GameResult_Coop/Missions/Progress~3");
  TakePicture("done", 1.5);
  Expect(HasAchieved(MyAccount(), storeYard));
}

ROAD(RewardLists) {
  OpenLink("Popup_ModeRewardInfo:4");
  Sees("Popup_ModeRewardInfo/Rewards/Cell");
  TakePicture("waves");
  OpenLink("Popup_JoinYearOneBossRoom_Rewards:3:2000121");
  Sees("Popup_JoinYearOneBossRoom_Rewards/Name");
  TakePicture("grade");
}
