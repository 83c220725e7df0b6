// A new player's first hour and the day after. Nothing is granted, only the clock moves: quests and guides lead on.
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "engine/frame/Time.h"
#include "features/equipment/EquipmentRules.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "game/tour/TutorialSteps.h"
#include "net/AchIDs.h"
#include "net/messages/items.pb.h"
#include "server/Accounts.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "shell/PlayState.h"
#include "shell/player/MyPlayer.h"

namespace {

constexpr double longHunt = 900;
constexpr int steadyHand = 1001;

// Hears whoever speaks and takes whatever is given, until there is nothing more.
void GoAlong() {
  constexpr double calm = 1.2;
  for (double busy = Time().real; Time().real < busy + calm; Pass(0.1)) {
    if (CountShown("Popup_Dialog2") > 0) busy = Time().real;
    for (std::string way : {"Popup_Dialog2/Next", "Popup_GotItems_Simple/OK", "Popup_Attendance_7Days/OK",
                            "Popup_Attendance/OK", "Popup_EventAttendance/OK"}) {
      if (CountShown(way) == 0) continue;
      TapOn(way);
      busy = Time().real;
    }
  }
}

void Collect(const std::string& quest) {
  TapOn(quest + "/Collect");
  GoAlong();
}

// By the list of quests, to where this one is done
void FollowQuest(const std::string& quest) {
  TapOn("Hud/QuestPanel");
  GoAlong();
  TapOn("Steps/Step~" + quest + "/Go");
  GoAlong();
}

ItemPtr FindPieceToWear() {
  for (auto& [slot, piece] : MyPlayer::Get()->GetItemsByInventory(InventoryType::EQUIPMENT)) {
    if (!GetWornInSlotOf(*GetData(*piece))) return piece;
  }
  return {};
}

void FirstHunt() {
  TapOn("Steps/Step~Bring oil/Go");
  GoAlong();
  TakePicture("travel");
  TapOn("Popup_QuickMove/QuickPlay");
  ArrivesIn(reedBank);
  TapOn("Popup_Dialog2/Next");
  TapOn("Hud/Menu");
  TakePicture("menu");
  PressBack();
  WaitFor("the oil", [] { return CountShown("Popup_Dialog2/~Hand it over") > 0; }, longHunt);
  TakePicture("oil");
  TapOn("Popup_Dialog2/~Hand it over");
  GoAlong();
  TakePicture("hunt");
  WaitFor("a piece to wear and a quiet bank", [] { return CountShown("Hud/QuestPanel/Done") > 0 && FindPieceToWear(); },
          longHunt);
  TakePicture("quest-done");
  TapOn("Hud/QuestPanel");
  Collect("Steps/Step~Quiet on the bank");
  Collect("Main");
  TakePicture("second-chapter");
  CloseScreens();
}

void WearWhatDropped() {
  const ItemPtr piece = FindPieceToWear();
  const float power = playState.power;
  TapOn("Hud/~Bag");
  GoAlong();
  TapOn("Popup_Inventory/~Gear");
  TakePicture("gear");
  TapOn("Pieces/Slot#" + std::to_string(piece->slot() + 1));
  TakePicture("piece");
  TapOn("StatPage/Equip");
  WaitFor("more power", [=] { return playState.power > power; });
  CloseScreens();
}

void BuyStats() {
  FollowQuest("Raise Steady hand");
  TakePicture("growth");
  HoldOn("Popup_Stats_Cell~Steady hand/Upgrade", 2);
  Expect(RecordOf(MyAccount(), steadyHand).level() >= 10, "ten levels for what the hunt has brought");
  TakePicture("stronger");
  CloseScreens();
}

void DoMission() {
  FollowQuest("Earn 60 mission experience");
  TakePicture("mission");
  TapOn("Popup_Mission/Accept");
  TapOn("Popup_Mission/Go");
  GoAlong();
  for (int i = 0; i < 3; i++) TapOn("Popup_Stats_Cell~Hot soup/Upgrade");
  CloseScreens();
  OpenLink("Popup_Mission:1");
  TakePicture("mission-done");
  TapOn("Popup_Mission/Complete");
  GoAlong();
  CloseScreens();
}

void Draw(const std::string& altar) {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Draw");
  GoAlong();
  TapOn("Altars/" + altar);
  TakePicture("altar");
  TapOn("Spawns/Draw~Draw 1");
  if (altar == "Pets") TapOn("Popup_GachaResult/OpenAll");
  Sees("Popup_GachaResult/Exit");
  TakePicture("drawn");
  TapOn("Popup_GachaResult/Exit");
  CloseScreens();
}

void WinFirstRaid() {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Dungeons");
  GoAlong();
  TapOn("Popup_DungeonMove/Kinds/~Raid");
  TapOn("Popup_DungeonMove/Cell~Kiln Lord");
  TakePicture("raid");
  TapOn("Play");
  ArrivesIn(kilnLord);
  FightToEnd();
  Sees("Popup_GameResult_Coop/Win");
  TakePicture("won", 1.5);
  TapOn("Popup_GameResult_Coop/Town");
  ArrivesIn(townMapID);
  TakePicture("after-raid");
  GoAlong();
  CloseScreens();
}

void JoinClan() {
  TapOn("Hud/~Clan");
  GoAlong();
  TapOn("Clans/Cell_Clan~Paper Cranes");
  TapOn("Popup_ClanInfo/Join");
  TapOn("Popup_Alert/Yes");
  GoAlong();
  TapOn("Popup_Clan/Attendance");
  TakePicture("clan");
  TapOn("Popup_ClanAttendance/OK");
  CloseScreens();
}

}  // namespace

ROAD(FirstHour, .as = "new") {
  PlayTutorial();
  GoAlong();
  TakePicture("quests");
  FirstHunt();
  WearWhatDropped();
  BuyStats();
  DoMission();
  Draw("Weapons");
  Draw("Pets");
  WinFirstRaid();
  JoinClan();
  SkipTime(oneDay);
  Sees("Popup_Attendance_7Days");
  TakePicture("next-day");
  GoAlong();
  TakePicture("evening");
}
