// The residents who come out: in town, on a field, at the pond and in a party's raid.
#include "core/RoomMode.h"
#include "engine/frame/DeviceClock.h"
#include "game/autoplay/Fighter.h"
#include "game/autoplay/SocialSteps.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "net/messages/players.pb.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Locals.h"

namespace {

constexpr int company = 5;

Resident& SomebodyNear() {
  WaitFor("company", [] { return !MyServerRoom().run->locals->all.empty(); });
  const Vec2 here = MyServerRoom().Players()[0]->unit->position;
  return **std::ranges::min_element(MyServerRoom().run->locals->all, {},
                                    [&](auto& one) { return Distance(one->unit->position, here); });
}

}  // namespace

ROAD(PeopleInTown, .as = "beginner", .residents = company) {
  TakePicture("arrived");
  for (int i = 0; i < 4; i++) {
    Pass(12);
    TakePicture("later");
  }
  TapOnPlayer(SomebodyNear().Me().Player().id());
  Sees("Popup_PlayerMenu");
  TakePicture("menu");
}

ROAD(PeopleOnTheField, .as = "beginner", .map = reedBank, .residents = company) {
  TakePicture("arrived");
  for (int i = 0; i < 4; i++) {
    Fight("a while", [end = DeviceTime() + 15] { return DeviceTime() >= end; }, 20);
    TakePicture("later");
  }
}

ROAD(PeopleInARaid, .as = "veteran", .residents = company) {
  Give(partyTicket, 1);
  GoTo(stormDrummer);
  TakePicture("alone");
  WaitFor("a full room", [] { return MyServerRoom().run->participants.size() == 4; });
  Pass(2);
  TakePicture("company");
  MyServerRoom().run->Start();
  WaitForState(RoomState::PLAYING);
  Fight("some seconds", [end = DeviceTime() + 6] { return DeviceTime() >= end; }, 20);
  TakePicture("fight", 0);
  FightToEnd();
  TakePicture("result");
}
