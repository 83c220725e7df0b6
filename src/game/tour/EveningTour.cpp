// An evening of friends: they meet, fight, lose the line, fight again, duel, and go into their clan's dungeon.
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "game/autoplay/Company.h"
#include "game/autoplay/SocialSteps.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "net/Client.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "world/Room.h"

constexpr int clansCave = 2700012;

static void Invite(Company& other) {
  OpenLink("Popup_PartyInvite");
  TapOn("Cell~" + other.account.Player().public_().name());
  TakePicture("invite");
  TapOn("Popup_PartyInvite/Invite");
  Expect(!other.world.Heard<network::InviteFriend>().empty(), "the invitation");
  Expect(other.edge.Ask(About<network::FollowFriend>(MyPlayer::Get()->ID())).status() == StatusCode::SUCCESS, "room");
  AwaitNews();
}

static void LoseTheLine(EdgeRoom& room) {
  EdgeClient::Get().Close();
  WaitFor("the player to be back", [&] { return room.Players().size() == 2; });
  Pass(2);
}

ROAD(Evening) {
  Company mina("Mina", "veteran");
  Befriend(mina);
  GoTo(stormDrummer);
  Invite(mina);
  TakePicture("waiting", 1);
  const int64_t tickets = Owned(partyTicket);

  TapOn("Panel_ModeManagerCommon/StartGame");
  WaitForState(RoomState::PLAYING);
  LoseTheLine(MyServerRoom());
  TakePicture("back-in-the-fight");
  TapOn("Panel_ModeManagerCommon/Exit");
  TakePicture("leave");
  PressBack();
  WinRun();
  Sees("Popup_GameResult_Coop/Win");
  TakePicture("result", 1.5);
  Expect(Owned(partyTicket) == tickets - 1, "one ticket");

  WaitForState(RoomState::IDLE);
  TapOn("Popup_GameResult_Coop/Again");
  TakePicture("mina-reads-on", 1);
  TapOnPlayer(mina.ID());
  TakePicture("send-away");
  PressBack();
  mina.edge.Send(network::StartGame());
  AwaitNews();
  TapOn("Panel_ModeManagerCommon/StartGame");
  WinRun();
  TapOn("Popup_GameResult_Coop/Town");
  ArrivesIn(MapIDs::LOBBY);

  // A duel, in which the player's line breaks
  GoTo(duelYard);
  mina.GoTo(duelYard);
  StandBesideMe(mina);
  Challenge(mina, MyPlayer::Get()->ID());
  TakePicture("challenged");
  TapOn("Popup_GotInvite/Accept");
  WaitForState(RoomState::PLAYING);
  LoseTheLine(MyServerRoom());
  TakePicture("back-in-the-duel");
  Strike(mina, MyPlayer::Get()->ID());
  WaitForState(RoomState::IDLE, 90);

  GoTo(MapIDs::LOBBY);
  JoinOneClan(mina);
  GoTo(clansCave);
  Invite(mina);
  TakePicture("clan", 1);
  TapOn("Panel_ModeManagerCommon/StartGame");
  WinRun();
  Sees("Popup_GameResult_Coop/Win");
  TakePicture("clans-result", 1.5);
}
