#include "core/RoomMode.h"
#include "core/TownMap.h"
#include "data/ResourceItem.h"
#include "features/events/attendance/AttendanceRules.h"
#include "features/events/board/EventNotices.h"
#include "features/events/farm/Acquisition.h"
#include "game/tour/EventSteps.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "net/messages/notices.pb.h"
#include "net/records/Parameters.h"
#include "server/Accounts.h"
#include "server/Prepared.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"

// The event board, the attendance sheets, and each game from stake to prize.

using namespace EventIDs;

namespace {

// The one that leads to this screen
void OpenByBanner(const std::string& screen) {
  CloseScreens();
  OpenLink("Popup_Event");
  Sees("Popup_Event/Banner");
  const auto& banners = EventNotices::Get().events;
  auto found =
      std::ranges::find_if(banners, [&](auto& one) { return std::ranges::count(SplitTokens(one->name()), screen); });
  Expect(found != banners.end(), "a banner for " + screen);
  TapOn("Banner#" + std::to_string(found - banners.begin() + 1));
}

void CloseReceived(const std::string& picture) {
  Sees("Popup_GotItems_Simple");
  TakePicture(picture);
  const Ref<UIPopup> list = GameManager::Get().GetPopup("Popup_GotItems_Simple");
  PressBack();
  WaitFor("its end", [list] { return !list || !list->IsOpen(); });  // the next one may be there already
}

void OpenFarm() { OpenLink("Popup_Event_SummerFarm:2800300"); }

void Sow() {
  TapOn("Fields/Field#1");
  TapOn("Popup_PlantSeed/Select");
}

void ReplayAutumnDay() {
  DaysAttended.Set(RecordOf(MyAccount(), autumnSheet), 2);
  AwaitNews();
  auto reward = std::make_shared<network::ShowEventAttendance>();
  reward->set_event_item_id(autumnSheet);
  PendingAttendance(Sheet::Seasonal) = reward;
  OpenLink("Popup_Attendance_Halloween");
}

void ComeOnThirdDay(int sheet, const std::string& screen) {
  DaysAttended.Set(RecordOf(MyAccount(), sheet), 2);
  LastAttended.Set(RecordOf(MyAccount(), sheet), 0);
  AwaitNews();
  OpenLink(screen);
}

}  // namespace

SAMPLE(Popup_Attendance) { ComeOnThirdDay(monthSheet, "Popup_Attendance"); }
SAMPLE(Popup_Attendance_7Days) { ComeOnThirdDay(sevenDays, "Popup_Attendance_7Days"); }
SAMPLE(Popup_EventAttendance) { ComeOnThirdDay(eventSheet, "Popup_EventAttendance"); }
SAMPLE(Popup_Attendance_Halloween) { ReplayAutumnDay(); }
SAMPLE(Popup_EventImage) { OpenByBanner("Popup_JoinEventMap"); }
SAMPLE(Popup_EventRoulette) { OpenLink("Popup_EventRoulette:2800100"); }
SAMPLE(Popup_EventShop) { OpenLink("Popup_EventShop:2800010"); }
SAMPLE(Popup_Halloween_Card) { OpenLink("Popup_Halloween_Card:2800500"); }
SAMPLE(Popup_Board_F) { OpenLink("Popup_Board_F:2800701"); }
SAMPLE(Popup_Board_F2) { OpenLink("Popup_Board_F2:2800702"); }
SAMPLE(Popup_Event_SummerFarm) { OpenFarm(); }
SAMPLE(Popup_Event_Acquisition_Wiki) { OpenLink("Popup_Event_Acquisition_Wiki:2800300"); }
SAMPLE(Popup_JoinEventMap) { OpenLink("Popup_JoinEventMap:2800610"); }
SAMPLE(Popup_JoinEventMap_Valentine) { OpenLink("Popup_JoinEventMap_Valentine:2800620"); }
SAMPLE(Popup_JoinEventMap_Chuseok) { OpenLink("Popup_JoinEventMap_Chuseok:2800630"); }
SAMPLE(Popup_JoinEventMap_Halloween) { OpenLink("Popup_JoinEventMap_Halloween:2800640"); }
SAMPLE(Popup_JoinEventMap_Spring) { OpenLink("Popup_JoinEventMap_Spring:2800650"); }
SAMPLE(Popup_PlantSeed) {
  OpenFarm();
  TapOn("Fields/Field#2");
}
SAMPLE(Popup_SpreadFertilizer) {
  OpenFarm();
  if (PlantedSeed(RecordOf(MyAccount(), firstField)) == 0) Sow();
  TapOn("Fields/Field#1");
}
SAMPLE(Popup_Event_Acquisition) {
  network::TItem crop = GiftOf(2800321);
  LastSize.Set(crop, 180);
  ShowAcquisition(std::make_shared<network::TItem>(crop), {}, 3);
}
SAMPLE(Popup_Event_Fishing) {
  GoTo(pond);
  OpenLink("Popup_Event_Fishing:2800201");
}

ROAD(Attendance, .as = "veteran+regular", .at = "2026-10-21 12:00") {
  GoTo(MapIDs::LOBBY);  // the board opens on arrival
  Sees("Popup_Event/Banner");
  TakePicture("event-board");
  TapOn("Popup_Event/Close");
  for (std::string sheet : {"Popup_Attendance_7Days", "Popup_Attendance"}) {
    Sees(sheet);
    TakePicture(sheet == "Popup_Attendance" ? "month" : "seven-days");
    TapOn(sheet + "/OK");
    CloseReceived("day-taken");
  }
  Sees("Popup_EventAttendance");
  CloseReceived("day-given");
  TakePicture("event-sheet");
  TapOn("Popup_EventAttendance/OK");
  OpenByBanner("Popup_Attendance_Halloween");
  CloseReceived("autumn-day");
  TakePicture("autumn-sheet");
  Expect(DaysAttended(RecordOf(MyAccount(), autumnSheet)) == 4, "a fourth day in autumn");
  CloseScreens();
  Expect(DaysAttended(RecordOf(MyAccount(), sevenDays)) == 4, "a fourth day");
  TakePicture("lobby-button");
  TapOn("HUD_Attendance");
  TapOn("Popup_Attendance_7Days/OK");

  OpenLink("Popup_Event");
  TapOn("Popup_Event/NoticesTab");
  TapOn("Cell_Notice#2");
  TakePicture("notices");
}

ROAD(HarvestMoon, .as = "veteran", .at = "2026-09-16 12:00") {
  SkipTime(2 * oneHour);
  OpenByBanner("Popup_JoinEventMap_Chuseok");
  Sees("Popup_JoinEventMap_Chuseok/Blocked");
  TakePicture("closed");
  SkipTime(oneHour);
  SeesNoMore("Popup_JoinEventMap_Chuseok/Blocked");
  TapOn("Popup_JoinEventMap_Chuseok/Play");
  ArrivesIn(2800630);
  WaitForState(RoomState::PLAYING);
  TakePicture("wave", 1);
  FightToEnd();
  Sees("Popup_GameResult_Coop/Win");
  TakePicture("scores", 1.5);
}

ROAD(Wheel) {
  OpenByBanner("Popup_EventRoulette");
  TakePicture("wheel");
  const int64_t before = Owned(wheelToken);
  TapOn("Popup_EventRoulette/Spin");
  CloseReceived("wheel-prize");
  Expect(Owned(wheelToken) == before - 1, "one token less");
  TapOn("RouletteChange");
  TakePicture("wheel-locked");
  TapOn("GotoPass");
  TakePicture("event-shop");
  TapOn("OfferCell~" + std::string(RowOf(2800027).name));
  TakePicture("event-shop-asks");
}

ROAD(DiceBoard) {
  OpenByBanner("Popup_Event_3rdAnniversary");
  TakePicture("dice-board");
  TapOn("TicketChange");
  Pass(0.5);  // it rolls once it rests
  TapOn("Rolling");
  TakePicture("dice-walk", 2);
  WaitFor("the walk's end", [] { return !GameManager::Get().GetPopup("Popup_Event_3rdAnniversary")->blockHide; });
  Expect(RecordOf(MyAccount(), diceBoard).count() > 0, "another cell");
  TakePicture("dice-prize");
}

ROAD(Cards, .at = "2026-06-24 12:00") {
  OpenByBanner("Popup_Halloween_Card");
  TakePicture("cards");
  for (int card = 1; card == 1 || TurnedCards(RecordOf(MyAccount(), smallDeck)) != 0; card++) {
    TapOn("Cards/Card#" + std::to_string(card));
    TakePicture("card-turned", 1.3);
    Sees("Popup_GotItems_Simple");
    PressBack();
  }
  TakePicture("cards-dealt", 2.6);
}

ROAD(Farm) {
  OpenByBanner("Popup_Event_SummerFarm");
  TapOn("Fields/Field#1");
  TakePicture("seeds");
  TapOn("Popup_PlantSeed/Select");
  TapOn("Fields/Field#2");
  TapOn("Popup_PlantSeed/Select");
  TapOn("Fields/Field#1");
  TapOn("UseCount/Most");
  TakePicture("fertilizer");
  TapOn("Popup_SpreadFertilizer/Use");
  TakePicture("farm", 1.5);
  TapOn("Fields/Field#1");
  TakePicture("harvest", 4.5);
  TapOn("Popup_Event_Acquisition/Card");
  TakePicture("harvest-book");
  TapOn("Popup_Event_Acquisition_Wiki/Completed");
  CloseReceived("first-crop-reward");
}

ROAD(Fishing) {
  OpenByBanner("Popup_Event_Fishing_Wiki");
  TapOn("Popup_Event_Fishing_Wiki/Go");
  ArrivesIn(pond);
  TakePicture("pond", 2);
  TapOn("FishingButtons/CastPremium");
  TakePicture("waiting");
  TapOn("Popup_Event_Fishing/Hold");
  TakePicture("bite");
  TapOn("Popup_Event_Fishing/Snatch");
  TakePicture("catch", 6);
  TapOn("Popup_Event_Fishing/Card");
  TakePicture("fish-book");
  TapOn("RankingTab");
  TakePicture("anglers");
  TapOn("MissionsTab");
  TakePicture("fishing-missions");
}

ROAD(EventBoards) {
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2001, 120});
  OpenByBanner("Popup_Board");
  for (int tab = 1; tab <= 4; tab++) {
    TapOn("Boards/Tab#" + std::to_string(tab));
    TakePicture("board");
  }
  OpenLink("Popup_Board_None");
  TakePicture("board-to-come");
  OpenByBanner("Popup_EventFriendInvite");
  AddPlayer(TheServers(), "Inviter");
  TapOn("InputRecommender");
  TypeInto("Popup_Input/Input", "Inviter");
  if (CountShown("Popup_Input")) TapOn("Popup_Input/OK");
  TakePicture("invitations");
  TapOn("Recommender/GetReward");
  CloseReceived("invitation-reward");
  OpenLink("Popup_EventShop:2800019");
  Sees("Popup_Alert");
  TakePicture("shop-to-come");
}

ROAD(NewYear, .at = "2027-02-08 12:00") {
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2001, 120});
  OpenByBanner("Popup_Event_LunarNewYear");
  TapOn("Popup_Event_LunarNewYear/GetReward#1");
  CloseReceived("new-year-reward");
  TakePicture("new-year");
}

ROAD(EventMaps, .at = "2027-02-10 12:00") {
  for (const char* season : {"_Chuseok:2800630", "_Halloween:2800640", "_Spring:2800650", ":2800610"}) {
    OpenLink(std::string("Popup_JoinEventMap") + season);
    TakePicture("event-map");
    CloseScreens();
  }
  OpenByBanner("Popup_JoinEventMap_Valentine");
  TakePicture("poster");
  TapOn("Popup_EventImage/Go");
  TakePicture("event-map");
  const int64_t before = Owned(mapTicket);
  TapOn("Popup_JoinEventMap_Valentine/Play");
  ArrivesIn(2800621);
  WaitFor("a ticket less", [&] { return Owned(mapTicket) == before - 1; });
  GoTo(MapIDs::LOBBY);  // else servers that stop give it back
}
