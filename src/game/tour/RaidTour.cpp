#include "game/tour/Raids.h"
#include "game/tour/Tour.h"

SAMPLE(Popup_JoinRaidGodRoom) { OpenLink("Popup_JoinRaidGodRoom:2001010"); }
SAMPLE(Popup_JoinFireGodRoom) { OpenLink("Popup_JoinFireGodRoom:2001010"); }
SAMPLE(Popup_JoinWaterGodRoom) { OpenLink("Popup_JoinWaterGodRoom:2001020"); }
SAMPLE(Popup_JoinWindGodRoom) { OpenLink("Popup_JoinWindGodRoom:2001030"); }
SAMPLE(Popup_JoinThunderGodRoom) { OpenLink("Popup_JoinThunderGodRoom:2001040"); }
SAMPLE(Popup_JoinSandGodRoom) { OpenLink("Popup_JoinSandGodRoom:2001050"); }
SAMPLE(Popup_JoinKitsuneGodRoom) { OpenLink("Popup_JoinKitsuneGodRoom:2001060"); }
SAMPLE(Popup_JoinWrathGodRoom) { OpenLink("Popup_JoinWrathGodRoom:2001070"); }
SAMPLE(Popup_Raid_BuyTicket) { OpenLink("Popup_Raid_BuyTicket:160003"); }
SAMPLE(Popup_RaidSkip) { OpenLink("Popup_RaidSkip:2001041"); }
SAMPLE(Popup_JoinYearOneBossRoom_Rewards) { OpenLink("Popup_JoinYearOneBossRoom_Rewards:3:2000121"); }
SAMPLE(Popup_ModeRewardInfo) { OpenLink("Popup_ModeRewardInfo:4"); }
SAMPLE(Popup_GameResult_Coop) {
  GoTo(kilnLord);
  WinRun();
  Sees("Popup_GameResult_Coop/Win");
}

ROAD(RaidBase) {
  OpenLink("Popup_JoinThunderGodRoom:2001040");
  TakePicture("join");
  TapOn("Popup_JoinThunderGodRoom/Play");
  ArrivesIn(stormDrummer);
  TakePicture("waiting");
  TapOn("Panel_ModeManagerCommon/StartGame");
  WaitForState(1000);
  TakePicture("fight");
  FightToEnd();
  TakePicture("result", 2);
  TapOn("Popup_GameResult_Coop/Town");
  TapOn("Popup_JoinThunderGodRoom/Skip");
  TakePicture("skip");
}
