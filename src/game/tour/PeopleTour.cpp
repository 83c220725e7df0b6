// The residents who come out: in town, on a field, at the pond, in a party's raid and in an abyss.
#include "core/RoomMode.h"
#include "engine/frame/DeviceClock.h"
#include "features/social/players/Players.h"
#include "game/autoplay/Fighter.h"
#include "game/autoplay/SocialSteps.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "net/messages/players.pb.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Locals.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/Room.h"

constexpr int fishingPond = 2800200, abyssOfInk = 2100101;

static Resident& SomebodyNear() {
  WaitFor("company", [] { return !MyServerRoom().run->locals->all.empty(); });
  const Vec2 here = MyServerRoom().Players()[0]->unit->position;
  return **std::ranges::min_element(MyServerRoom().run->locals->all, {},
                                    [&](auto& one) { return Distance(one->unit->position, here); });
}

static void CallHere(const std::string& friendly) {
  Account* called = TheServers().accounts.FindByName(friendly);
  called->Player().mutable_public_()->set_online(true);  // at this hour it may be asleep
  OpenLink("Popup_PartyInvite");
  TapOn("Popup_PartyInvite/Cell~" + friendly);
  TapOn("Popup_PartyInvite/Invite");
  auto isCalled = [&](EdgePlayer* one) { return one->Me().Player().public_().name() == friendly; };
  WaitFor("the friend", [&] { return std::ranges::any_of(MyServerRoom().Players(), isCalled); }, 10);
  CloseScreens();
}

static void FightTogether() {
  TakePicture("company");
  MyServerRoom().run->Start();
  WaitForState(RoomState::PLAYING);
  Fight("some seconds", [end = DeviceTime() + 6] { return DeviceTime() >= end; }, 20);
  TakePicture("fight", 0);
  FightToEnd();
  TakePicture("result");
}

ROAD(PeopleInTown, .as = "beginner", .residents = usualCompany) {
  TakePicture("arrived");
  for (int i = 0; i < 4; i++) {
    Pass(12);
    TakePicture("later");
  }
  TapOnPlayer(SomebodyNear().Me().Player().id());
  Sees("Popup_PlayerMenu");
  TakePicture("menu");
}

ROAD(PeopleAnswer, .as = "beginner", .residents = usualCompany) {
  const network::TPlayer friendly = SomebodyNear().Me().Player();
  TapOnPlayer(friendly.id());
  TapOn("Popup_PlayerMenu/AddFriend");
  TapOn("Popup_Alert/Yes");
  WaitFor("a friend", [&] { return FriendManager::Get().IsFriend(friendly.id()); }, 10);
  TakePicture("befriended");

  GoTo(reedBank);
  CallHere(friendly.public_().name());
  TakePicture("together");

  ShowFriendChat(friendly);
  TypeInto("Popup_FriendChat/Input", "Thank you for coming!");
  TapOn("Popup_FriendChat/Send");
  WaitFor("the answer", [] { return CountShown("Popup_FriendChat/Cell_Speech") > 2; }, 6);
  TakePicture("letters");
}

ROAD(PeopleOnTheField, .as = "beginner", .map = reedBank, .residents = usualCompany) {
  TakePicture("arrived");
  for (int i = 0; i < 4; i++) {
    Fight("a while", [end = DeviceTime() + 15] { return DeviceTime() >= end; }, 20);
    TakePicture("later");
  }
}

ROAD(PeopleAtThePond, .as = "beginner", .map = fishingPond, .residents = usualCompany) {
  TakePicture("arrived");
  for (int i = 0; i < 5; i++) {
    Pass(8);
    TakePicture("later");
  }
}

ROAD(PeopleInARaid, .as = "veteran", .residents = usualCompany) {
  Give(partyTicket, 1);
  GoTo(stormDrummer);
  TakePicture("alone");
  WaitFor("a full room", [] { return MyServerRoom().run->participants.size() == 4; });
  Pass(2);
  FightTogether();
}

ROAD(PeopleInAnAbyss, .as = "veteran", .residents = usualCompany) {
  GoTo(abyssOfInk);
  CallHere("OldWren");
  CallHere("Saffron");
  FightTogether();
}
