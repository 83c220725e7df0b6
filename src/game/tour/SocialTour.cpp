// Chats, friends, profiles, gifts and invitations, with a second player.
#include "core/ItemIDs.h"
#include "engine/input/PushInput.h"
#include "features/social/players/Players.h"
#include "game/autoplay/SocialSteps.h"
#include "game/tour/LadderSteps.h"
#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "net/PushHandlers.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "server/Accounts.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

constexpr int ink = 50702, dango = 2400002;

static const network::TPlayer& AFriend() {
  FriendManager& known = FriendManager::Get();
  WaitFor("friends", [&] { return !known.friends.Values().empty(); });
  return *known.friends.Values().back();
}

static void OpenFriends() {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Friends");
}

SAMPLE(Popup_PlayerInfo) {
  const network::TPlayer former = AFriend();  // who can be added again: that button is the widest
  FriendManager::Get().RemoveFriend(former);
  TapOn("Popup_Alert/Yes");
  ShowPlayerInfo(former.id());
}
SAMPLE(Popup_PlayerMenu) { ShowPlayerMenu(PlayerMenuType::FRIENDS, AFriend()); }
SAMPLE(Popup_Report) { ShowReport(AFriend().id()); }
SAMPLE(Popup_FriendChat) { ShowFriendChat(AFriend()); }
SAMPLE(Popup_SendGift_List) { ShowGiftList(AFriend()); }

SAMPLE(Popup_SendGift) {
  Give(ink, 45);
  ShowGiftList(AFriend());
  TapOn("Popup_SendGift_List/CellItem");
}

SAMPLE(Popup_GotInvite) {
  network::InviteFriend invitation;
  invitation.set_player_name("Mina");
  invitation.set_map_id(reedBank);
  PushHandlers::Handle(Utility::MakePacket(invitation));
}

ROAD(Chat) {
  Company mina("Mina");
  StandBesideMe(mina);
  Write(mina, JoinChannel(mina), "Anyone for the Moon Tower? Two seats left.");
  Sees("Chat/Closed/~Two seats left");
  TakePicture("folded");

  Write(mina, JoinRoomChat(mina), "There you are! I have been looking for you all over town.");
  TapOnPlayer(MyPlayer::Get()->ID());
  TakePicture("emotions");
  TapOn("Popup_SayEmotion/Emotion#2");
  TakePicture("bubbles");

  TapOn("Chat/Closed");
  Say("Count me in.");
  Pass(0.5);
  Say("I only have to find my sandals first, and my <b>.");
  Sees("Lines/~my <b>");
  TakePicture("open");
  TapOn("Chat/Settings");
  TakePicture("options");
  PressBack();
  TapOn("Chat/TabRoom");
  Sees("Lines/~There you are!");
  TakePicture("nearby");

  JoinOneClan(mina);
  TapOn("Chat/TabClan");
  Say("Good evening, all.");
  Sees("Lines/~Good evening");
  TakePicture("clan");

  Befriend(mina);
  Write(mina, JoinDirectChat(mina), "Psst. I have a spare lantern, if you want it.");
  TapOn("Chat/TabFriend");
  TapOn("Chat/AddFriendChat");
  TakePicture("picker");
  TapOn("Popup_LobbyChat_SelectFriend/Cell~Mina");
  SeesNoMore("Popup_Toast");  // which told what now stands in the chat
  Say("Yes, please!");
  Expect(mina.world.Heard<network::WriteChat>().back().message().text() == "Yes, please!", "the answer");
  TakePicture("direct");
}

ROAD(FriendPicker, .as = "veteran+popular") {
  OpenLink("Popup_SelectPlayer");
  Sees("Friends/Cell");
  TakePicture("friends");
}

ROAD(Friends, .as = "veteran+popular") {
  Company mina("Mina");
  mina.world.Ask(About<network::AddFriend>(MyPlayer::Get()->ID()));
  OpenFriends();
  TapOn("TabRequests");
  TakePicture("requests");
  TapOn("Cell~Mina/Add");
  TapOn("TabBlocked");
  TakePicture("blocked");
  TapOn("TabFind");
  TakePicture("find");
  TapOn("TabList");
  Sees("Cell~Mina");
  TakePicture("friends");
  TapOn("Popup_Friends/Setting");
  TakePicture("settings");
  PressBack();

  TapOn("Cell~Mina/More");
  TakePicture("menu");
  TapOn("Popup_PlayerMenu/Give");
  Expect(mina.world.Ask(network::GetMailbox()).mails(0).item().data_id() == dango, "the gift");

  Write(mina, JoinDirectChat(mina), "Dango! How did you know?");
  TapOn("Cell~Mina/More");
  TapOn("Popup_PlayerMenu/Message");
  TypeInto("Popup_FriendChat/Input", "You say so every day. Shall we go down to the river later?");
  TapOn("Popup_FriendChat/Send");
  TakePicture("chat");
  PressBack();

  TapOn("Cell~Mina/Info");
  TapOn("HonorUp");
  Sees("Popup_PlayerInfo/~+1");
  TapOn("ShowAccessories");
  TakePicture("profile");
  TapOn("Popup_PlayerInfo/Report");
  TakePicture("report");
  TapOn("Popup_Report/Submit");
  Sees("Popup_Alert/~Thank you. We will look into it.");
  CloseScreens();

  TapOn("PlayerBlock/Portrait");
  TapOn("Popup_PlayerInfo/Introduction");
  TypeInto("Popup_Input/Input", "I carry the light.");
  TapOn("Popup_Input/OK");
  Sees("Introduction/~I carry the light.");
  TakePicture("own-profile");
}

ROAD(DuelistsProfile, .as = "veteran+duelist") {
  OpenLadder();
  EnterMatch();
  TapOn("SelectSkill/Skill#1");
  TapOn("SelectSkill/Begin");
  EndMatch(true);
  GoTo(MapIDs::LOBBY);
  CloseScreens();
  TapOn("PlayerBlock/Portrait");
  Sees("Popup_PlayerInfo/Preset");
  TakePicture("last-team");
}

ROAD(ClanGift) {
  Company mina("Mina");
  JoinOneClan(mina);
  Give(ink, 45 - Owned(ink));
  ShowPlayerMenu(PlayerMenuType::CLAN, mina.account.AsSeenByOthers());
  TapOn("Popup_PlayerMenu/SendGift");
  TakePicture("items");
  TapOn("CellItem~45");
  TapOn("CountPlus");
  TapOn("CountPlus");
  TakePicture("amount");
  TapOn("Popup_SendGift/OK");
  TapOn("Popup_Alert/Yes");
  SeesNoMore("Popup_SendGift");
  Expect(Owned(ink) == 15 && GetItemCount(mina.world.Ask(network::GetMailbox()).mails(0).item()) == 30, "the ink");
}

ROAD(Invitation) {
  Company mina("Mina");
  Befriend(mina);
  mina.GoTo(reedBank);
  AwaitNews();
  OpenLink("Popup_PartyInvite");
  TapOn("Cell~Mina");
  TakePicture("invite");
  TapOn("Popup_PartyInvite/Invite");
  Expect(mina.world.Heard<network::InviteFriend>().size() == 1, "the invitation");

  auto invitation = About<network::InviteFriend>(MyPlayer::Get()->ID());
  invitation.set_room_id(mina.edge.Heard<network::JoinRoom::Result>().back().room().id());
  mina.world.Ask(invitation);
  TakePicture("invited", 2);
  TapOn("Popup_GotInvite/Accept");
  ArrivesIn(reedBank);
  Expect(Room::Get()->GetRoomPlayer(mina.ID()), "the same room");
}

ROAD(Duel) {
  auto waitFor = [](int state) { WaitFor("the duel", [=] { return Room::Get()->State() == state; }, 70); };
  Company mina("Mina", "veteran"), noor("Noor", "veteran");
  GameContainer& town = *GameContainer::Get();
  Await(town.MovePlayer(town.mapRoot->node->Find("ToDuelYard")->GlobalPosition(), 0.3f, Core::Direction::NONE));
  TakePicture("way", 1.5);
  TapOn("Sign");
  ArrivesIn(duelYard);
  for (Company* other : {&mina, &noor}) other->GoTo(duelYard);
  StandBesideMe(mina);
  StandBesideMe(noor, -3);

  TapOnPlayer(mina.ID());
  TakePicture("yard");
  TapOn("Popup_PlayerMenu/InviteMakgora");
  TakePicture("ticket");
  TapOn("Popup_Alert/Yes");
  Pass(0.5);
  AcceptChallenge(mina, MyPlayer::Get()->ID());
  waitFor(RoomState::PLAYING);
  Pass(1.5);
  Strike(mina, MyPlayer::Get()->ID());
  Sees("~Mina");
  TakePicture("fight", 0.2);
  waitFor(RoomState::WILL_ENDED);
  Sees("~Wick has won the duel!");
  TakePicture("won", 0.4);

  waitFor(RoomState::IDLE);
  Challenge(noor, MyPlayer::Get()->ID());
  TakePicture("challenged", 1.5);
  TapOn("Popup_GotInvite/Decline");
  Challenge(noor, mina.ID());
  AcceptChallenge(mina, noor.ID());
  TapOn("Duel/Observe");
  Strike(noor, mina.ID());
  TakePicture("watching");
}

ROAD(DuelAlone) {
  GoTo(duelYard);
  WaitFor("company", [] { return Room::Get()->TRoom().players_size() == 2; }, 10);
  TakePicture("company", 1);
  Give(ItemIDs::TICKET_MAKGORA, -Owned(ItemIDs::TICKET_MAKGORA));
  TapOnPlayer(Room::Get()->TRoom().players(1).id());
  TapOn("Popup_PlayerMenu/InviteMakgora");
  TapOn("Popup_Alert/YesBuy");
  WaitFor("the duel", [] { return Room::Get()->State() == RoomState::PLAYING; }, 10);
  TakePicture("fight", 1.2);
  TakePicture("later", 2);
  WaitFor("its end", [] { return Room::Get()->State() == RoomState::WILL_ENDED; }, 70);
  TakePicture("end", 0.5);
}
