#include "data/ResourceMap.h"
#include "engine/controls/Slider.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "engine/stage/Stage.h"
#include "features/social/gifts/GiftHistory.h"
#include "features/social/players/Players.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/autoplay/SocialSteps.h"
#include "game/tour/Maps.h"
#include "net/messages/account.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "prefs/GameSettings.h"
#include "server/Players.h"
#include "shell/Ask.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Connections.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

using namespace SampleWorld;

namespace {

constexpr int letter = 50703;

FriendManager& Known() { return FriendManager::Get(); }
int64_t MyID() { return MyPlayer::Get()->ID(); }

void ChooseGift(Company& mate, int dataID, int owned) {
  Give(dataID, owned - Owned(dataID));
  ShowGiftList(mate.account.AsSeenByOthers());
  TapOn("CellItem~" + std::to_string(owned));
}

}  // namespace

TEST(Friends, AResidentIsFoundAndAcceptsAlsoAfterALostReply) {
  Session game({.as = "beginner"});
  OpenLink("Popup_Friends");
  TapOn("TabFind");
  TypeInto("InputSearch", " pebb ");
  TapOn("TabFind");  // which ends the typing
  WaitFor("the result", [] { return CountShown("Players/Cell") == 1; });
  RefuseNext(network::AddFriend());
  TapOn("Cell~Pebble/Add");
  TapOn("Popup_Alert/OK");
  LoseNextReply(network::AddFriend());
  TapOn("Cell~Pebble/Add");
  Pass(replyTimeOut);
  WaitFor("the answer", [] { return CountShown("Cell~Pebble/Chat") > 0; }, 70);

  TapOn("Cell~Pebble/More");
  TapOn("Popup_PlayerMenu/RemoveFriend");
  TapOn("Popup_Alert/Yes");
  Sees("Cell~Pebble/Add");
}

TEST(Friends, ResidentsAreFoundFromTheSecondServerToo) {
  Session game({.as = "beginner"});
  MyAccount().Player().mutable_public_()->set_chain_id(2);
  OpenLink("Popup_Friends");
  TapOn("TabFind");
  Sees("Players/Cell");
}

TEST(Friends, ARequestLightsTheBadgeUntilItIsSeen) {
  Session game({.as = "beginner"});
  Company mina("Mina"), noor("Noor"), haru("Haru");
  auto hasBadge = [] { return Pass(0.5), BadgeSource::HasNews("Friends"); };
  EXPECT_FALSE(hasBadge());
  mina.world.Ask(About<network::AddFriend>(MyID()));
  EXPECT_TRUE(hasBadge());
  Sees("Popup_Toast/~Mina would like to be friends");
  OpenLink("Popup_Friends");
  TapOn("TabRequests");
  TapOn("Cell~Mina/Remove");
  SeesNoMore("Cell~Mina/Remove");
  PressBack();
  EXPECT_FALSE(hasBadge());
  EXPECT_EQ(mina.world.Ask(network::GetFriends()).followings_size(), 0);
  haru.world.Ask(About<network::AddFriend>(MyID()));
  EXPECT_TRUE(hasBadge());
  Known().AddFriend(haru.ID());  // as the menu on him does
  EXPECT_FALSE(hasBadge()) << "nobody asks any more";
  noor.world.Ask(About<network::AddFriend>(MyID()));
  EXPECT_TRUE(hasBadge());
  OpenLink("Popup_Friends");
  TapOn("TabRequests");
  PressBack();
  EXPECT_FALSE(hasBadge());
  SignOutAtOnce();
  EXPECT_FALSE(Known().initialized) << "as in a new program";
  StartAgain();
  WaitFor("the badge", [] { return BadgeSource::HasNews("Friends"); });  // what was seen isn't stored
}

TEST(Friends, AnAnswerIsNotForWhoMovesUpUnderTheFinger) {
  Session game({.as = "beginner"});
  Company mina("Mina"), noor("Noor");
  for (Company* one : {&mina, &noor}) one->world.Ask(About<network::AddFriend>(MyID()));
  OpenLink("Popup_Friends");
  TapOn("TabRequests");
  SeesNoMore("Popup_Toast");
  const Vec2 answer = Sees("Cell~Mina/Add").GlobalRect().Center();
  PushTouch(0, TouchPhase::Began, answer);
  Pass(0.1);
  mina.world.Ask(About<network::RemoveFriend>(MyID()));
  SeesNoMore("Cell~Mina/Add");
  PushTouch(0, TouchPhase::Ended, answer);
  Pass(1);
  EXPECT_FALSE(Known().IsFriend(noor.ID()));
}

TEST(Friends, ATapWhereAnAnswerWasOpensNothing) {
  Session game({.as = "beginner", .line = {.delay = 1, .isPlain = true}});
  Company mina("Mina");
  mina.world.Ask(About<network::AddFriend>(MyID()));
  OpenLink("Popup_Friends");
  TapOn("TabRequests");
  SeesNoMore("Popup_Toast");
  const Vec2 answer = Sees("Cell~Mina/Add").GlobalRect().Center();
  PushTap(answer);
  Sees("Popup_Loading");
  SeesNoMore("Popup_Loading");
  PushTap(answer);  // while the lists are on their way
  Pass(0.2);
  Sees("Cell~Mina");
  EXPECT_EQ(CountShown("Popup_PlayerInfo"), 0);
}

TEST(Friends, AreAskedForWhereTheyAreInvited) {
  Session game;
  Company mina("Mina");
  Befriend(mina);
  Known().Clear();  // as beside a server that tells nothing by itself
  OpenLink("Popup_PartyInvite");
  Sees("Popup_PartyInvite/~Mina");
}

TEST(Friends, AChatNamesThePlaceWhereTheOtherOneIsNow) {
  Session game;
  Company mina("Mina");
  Befriend(mina);
  Pass(0.5);
  GoTo(reedBank);
  mina.GoTo(reedBank);
  Pass(0.5);
  ShowPlayerMenu(PlayerMenuType::FIELD, *Room::Get()->GetRoomPlayer(mina.ID()));
  TapOn("Popup_PlayerMenu/Message");
  Sees("Popup_FriendChat/~Reed Bank");
}

TEST(Friends, TheNextAccountKnowsNobody) {
  {
    Session first;
    WaitFor("the lists", [] { return !Known().friends.Values().empty(); });
  }
  EXPECT_TRUE(Known().friends.Values().empty());
  EXPECT_FALSE(Known().initialized);
}

TEST(Gifts, FiveFriendsADayGetOneEach) {
  Session game;
  GiftHistory& gifts = *GiftHistory::ActiveHistory();
  int status = 0;
  WaitFor("the lists", [] { return Known().initialized; });
  const PlayerList friends = Known().friends.Values();
  LoseNextReply(network::SendItem());
  gifts.Send(*friends[0]);
  gifts.Send(*friends[1]);  // the first is still under way
  Pass(replyTimeOut);
  EXPECT_FALSE(gifts.HandleGiftStatus(*friends[0], status, false));
  EXPECT_EQ(status, StatusCode::SEND_ITEM_PLAYER_DUPLICATED);
  EXPECT_EQ(gifts.RemainSendPossibleCount(), 4);
  for (size_t i = 1; i <= 5; i++) {
    gifts.Send(*friends[i]);
    Pass(0.2);
  }
  Sees("Popup_Alert/~No more gifts");
  CloseScreens();
  ShowPlayerMenu(PlayerMenuType::FRIENDS, *friends[6]);
  TapOn("Popup_PlayerMenu/Give");
  Sees("Popup_Toast/~No more gifts");
  SkipTime(oneDay);
  EXPECT_EQ(gifts.RemainSendPossibleCount(), 5);
}

TEST(Gifts, TheNextAccountHasGivenNone) {
  network::TPlayer mate;
  auto mayGet = [&] { return GiftHistory::ActiveHistory()->CanSend(mate); };
  {
    Session first;
    mate = *Known().friends.Values()[0];
    GiftHistory::ActiveHistory()->Send(mate);
    Pass(0.3);
    GiftHistory::ActiveHistory()->UpdatePlayerReceivableStatuses();
    Pass(0.3);
    EXPECT_FALSE(mayGet());
  }
  Session next;
  EXPECT_TRUE(mayGet());
}

TEST(Gifts, TheAmountNeverSticksAndTheLimitIsAnAmount) {
  Session game;
  Company mina("Mina");
  JoinOneClan(mina);
  ChooseGift(mina, letter, 77);
  for (int count = 1; count < 20; count++) {
    ASSERT_EQ(TextOf("Popup_SendGift/Amount"), std::to_string(count));
    TapOn("CountPlus");
  }
  EXPECT_TRUE(IsSwitchedOff("CountPlus"));
  CloseScreens();

  ChooseGift(mina, polishingStone, 88);
  Sees("Popup_SendGift/Counter").Get<Slider>()->Set(1);
  TapOn("Popup_SendGift/OK");
  TapOn("Popup_Alert/Yes");
  Sees("~Mina gets Polishing Stone x30");
  EXPECT_EQ(Owned(polishingStone), 58);
  ChooseGift(mina, polishingStone, 58);
  Sees("~No more of this");

  network::SendItem more;
  more.set_item_data_id(polishingStone);
  more.set_target_player_id(mina.ID());
  EXPECT_EQ(Ask(more).status(), StatusCode::SEND_TOO_MANY_ITEMS);
  mina.account.Player().mutable_public_()->clear_clan_id();
  more.set_item_data_id(letter);
  EXPECT_EQ(Ask(more).message(), L("Refusal_NoClanMate"));
}

TEST(Gifts, OnlyWhatHasGoneIsToldOf) {
  Session game;
  Company mina("Mina");
  JoinOneClan(mina);
  ChooseGift(mina, letter, 77);
  RefuseNext(network::SendItem());
  TapOn("Popup_SendGift/OK");
  TapOn("Popup_Alert/Yes");
  Sees("Popup_Alert/~Not now");
  EXPECT_EQ(CountShown("~Mina gets"), 0);
}

TEST(Profile, ThatOfSomebodyGoneIsRefusedOnce) {
  Session game;
  ShowPlayerInfo(987654321);
  TapOn("Popup_Alert/OK");
  Pass(1);
  EXPECT_EQ(CountShown("Popup_Alert") + CountShown("Popup_PlayerInfo"), 0);
}

TEST(Profile, WhoWasRefusedAFriendshipMayAskAgain) {
  Session game;
  Company mina("Mina");
  ShowPlayerInfo(mina.ID());
  RefuseNext(network::AddFriend());
  TapOn("Popup_PlayerInfo/AddFriend");
  TapOn("Popup_Alert/OK");
  TapOn("Popup_PlayerInfo/AddFriend");
  WaitFor("the answer", [&] { return Known().IsFollowing(mina.ID()); });
  EXPECT_EQ(CountShown("Popup_PlayerInfo/AddFriend"), 0);
}

TEST(Profile, HonourIsGivenOnceAndOnlyAGoodIntroductionIsSent) {
  Session game;
  Company mina("<b>Mina");
  mina.account.Player().mutable_public_()->clear_mission_grade();  // which would stand beside the name
  ShowPlayerInfo(mina.ID());
  EXPECT_EQ(Sees("Popup_PlayerInfo/Name").Get<Label>()->Words().LetterCount(), 7);
  TapOn("HonorDown");
  TapOn("Popup_Alert/Yes");
  Sees("Popup_PlayerInfo/~-1");
  TapOn("HonorUp");
  Sees("Popup_Alert/~voted on this player");
  CloseScreens();

  ShowPlayerInfo(MyID());
  EXPECT_TRUE(IsSwitchedOff("HonorUp"));
  TapOn("Introduction");
  TypeInto("Popup_Input/Input", "bastard");
  TapOn("Popup_Input/OK");
  Sees("Popup_Alert");
  EXPECT_EQ(CountSent(network::ChangeIntroduction()), 0);
  CloseScreens();

  ShowPlayerInfo(MyID());
  TapOn("Introduction");
  TypeInto("Popup_Input/Input", "Hello");
  TapOn("Popup_Input/OK");
  Sees("Introduction/~Hello");
  LoseNextReply(network::ChangeIntroduction());
  TapOn("Introduction");
  TypeInto("Popup_Input/Input", "Bye");
  TapOn("Popup_Input/OK");
  Pass(replyTimeOut);
  Sees("~No answer");
  CloseScreens();

  LoseNextReply(network::GetPlayerInfo());
  ShowPlayerInfo(mina.ID());
  Pass(replyTimeOut);
  EXPECT_FALSE(GameManager::Get().GetPopup("Popup_PlayerInfo"));
}

TEST(Profile, TheOwnLeadsToEmblemsAndWardrobeAndIsLoadedAnew) {
  Session game;
  ShowPlayerInfo(MyID());
  for (auto [button, screen, loads] : {std::tuple{"Emblem", "Popup_SetEmblem", 0}, {"Closet", "Popup_Closet", 1}}) {
    TapOn(std::string("Popup_PlayerInfo/") + button);
    Sees(screen);
    const int asked = CountSent(network::GetPlayerInfo());
    PressBack();
    Pass(1);
    EXPECT_EQ(CountSent(network::GetPlayerInfo()), asked + loads) << screen;
  }
}

TEST(PlayerMenu, FromTheFieldGoesByItself) {
  for (int map : {MapIDs::LOBBY, reedBank}) {
    Session game({.map = map});
    gameSettings.autoMode.Set(false);
    Company mina("Mina");
    mina.GoTo(map);
    StandBesideMe(mina);
    TapOnPlayer(mina.ID());
    TapOn("Popup_PlayerMenu/AddFriend");
    TapOn("Popup_Alert/Yes");
    TapOnPlayer(mina.ID());
    Sees("Popup_PlayerMenu/BlockPlayer");
    Pass(5.5);
    EXPECT_EQ(CountShown("Popup_PlayerMenu"), 0) << map;
  }
}

TEST(PlayerMenu, OpensThoughTheFramesOfTheTapAreLong) {
  Session game;
  Company mina("Mina");
  StandBesideMe(mina);
  const Vec2 chest = ToCanvas(GameContainer::Get()->GetUnitByPlayerID(mina.ID())->position + Vec2{0, 0.8f});
  PushTouch(0, TouchPhase::Began, chest);
  AdvanceClock(0.4);
  Pass(0.01);
  AdvanceClock(0.4);
  PushTouch(0, TouchPhase::Ended, chest);
  Pass(0.3);
  Sees("Popup_PlayerMenu/AddFriend");
}

TEST(Invitations, OneFromAnotherServerWaitsForTheTown) {
  Session game({.map = reedBank});
  network::InviteFriend invitation;
  invitation.set_server_id(Connections::Get().edgeServerID + 1);
  for (auto [waited, shown] : {std::pair{1, 1}, {31, 0}}) {
    MyAccount().client->Send(invitation);
    Sees("~another server");
    EXPECT_EQ(CountShown("Popup_GotInvite"), 0);
    SkipTime(waited);
    GoTo(MapIDs::LOBBY);
    Pass(1);
    EXPECT_EQ(CountShown("Popup_GotInvite"), shown);
    Pass(10);
    EXPECT_EQ(CountShown("Popup_GotInvite"), 0);
    GoTo(reedBank);
  }
}

TEST(Invitations, LeadToTheirRoomOnly) {
  Session game;
  Company mina("Mina");
  Befriend(mina);
  for (bool stays : {false, true}) {
    mina.GoTo(reedBank);
    auto invitation = About<network::InviteFriend>(MyID());
    invitation.set_room_id(TheServers().rooms.FindPlayer(mina.ID())->room->record->id());
    EXPECT_EQ(mina.world.Ask(invitation).status(), StatusCode::SUCCESS);
    if (!stays) mina.GoTo(blossomPath);
    TapOn("Popup_GotInvite/Accept");
    if (stays) break;
    Sees("Popup_Alert/~no longer there");
    TapOn("Popup_Alert/OK");
  }
  WaitFor("the field", [] { return playState.map && playState.map->id == reedBank; });
}

TEST(Invitations, TheSettingsAndABlockKeepThemAway) {
  Session game;
  Company mina("Mina");
  JoinOneClan(mina);
  mina.GoTo(reedBank);
  auto invitation = About<network::InviteFriend>(MyID());
  invitation.set_room_id(TheServers().rooms.FindPlayer(mina.ID())->room->record->id());
  for (int status : {StatusCode::TARGET_DISALLOWED_INVITE, StatusCode::SUCCESS}) {
    OpenLink("Popup_FriendsMenu");
    TapOn("Popup_FriendsMenu/Invitation");
    PressBack();
    EXPECT_EQ(mina.world.Ask(invitation).status(), status);
  }
  Ask(About<network::BanPlayer>(mina.ID()));
  EXPECT_EQ(mina.world.Ask(invitation).status(), StatusCode::TARGET_DISALLOWED_INVITE);
}
